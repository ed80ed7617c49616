import type { Category, Offer } from '@/admin/facilities/marketplace/market'
import { LAKEVIEW } from '../accounts/people'
import { DAY, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { getSamplePhotoUrl } from '../files/routes'

export type StoredOffer = Offer & { category_uuid: string; clicks: number }

/**
 * `days` is how many days from now the offer stays published. It is negative if this time is over, and missing if the
 * offer was never published.
 */
const OFFER_SAMPLES: [
  category: number,
  name: string,
  description: string,
  price: string,
  off: number,
  days?: number,
][] = [
  [1, 'Home-made tiffin', 'A week of vegetarian lunches, at your door by noon.', '1200', 200, 12],
  [1, 'Birthday cakes', 'Eggless on request. Order two days ahead.', '850.50', 0, 5],
  [1, 'Alphonso mangoes', 'A dozen, straight from the orchard.', '900', 90, -3],
  [1, 'Miracle slimming tea', 'Lose ten kilos in a week.', '4999', 2000, 8],
  [1, 'Sourdough starter', 'Free to a good home.', '', 0],
  [2, 'Air conditioner service', 'Cleaning and a check of the gas.', '599', 100, 20],
  [2, 'Car wash', 'Daily, in your own parking slot.', '700', 0, 30],
  [3, 'Study table', 'Teak, two years old.', '3500', 500],
]

const createSampleOffers = () =>
  OFFER_SAMPLES.map(([category, name, description, price, price_off, days], n): StoredOffer => ({
    uuid: `item-${n + 1}`,
    category_uuid: `category-${category}`,
    name,
    description,
    price,
    price_off,
    percent_off: price ? (price_off * 100) / Number(price) : null,
    images: price ? [name, `${name} close up`].map(getSamplePhotoUrl) : null,
    seller_name: nthInCycle(['Priya Iyer', 'Corner Stores', 'Karan Bose'], n),
    seller_phone: price && String(9_811_100_000 + n),
    created_at: timestamp((n - 30) * DAY),
    publish_from: days ? timestamp(-20 * DAY) : null,
    publish_to: days ? timestamp(days * DAY) : null,
    block_by: n === 3 ? { actor: 'ADMIN', user_id: 1 } : null,
    clicks: days ? 14 - n : 0,
  }))

export const marketplace = perSite(({ societyId }) => ({
  categories: ['Food', 'Home services', 'Second hand'].map((name, order): Category => ({
    uuid: `category-${order + 1}`,
    name,
    order,
  })),
  items: societyId === LAKEVIEW ? createSampleOffers() : [],
  customers: times(societyId === LAKEVIEW ? 8 : 0, (n) => ({
    user_id: 102 + n,
    offers: n % 3,
    remarks: n === 7 ? 'Abusive reviews' : '',
    block: Number(n === 7),
  })),
}))

/** Creates reviews, reports of abuse, or messages to the seller. An offer that was never published has none. */
export function createReactions({ publish_from }: StoredOffer, count: number, createContent: (n: number) => object) {
  return times(publish_from ? count : 0, (n) => ({
    user_id: 102 + n,
    created_at: timestamp(-(2 * n + 1) * DAY),
    ...createContent(n),
  }))
}
