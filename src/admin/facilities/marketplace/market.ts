import type { Amount } from '@/common/format/money'

export interface Market {
  uuid: string
  society_uuid: string
}

export const DEFAULT_MARKET = { name: 'Default Market', location: 'Dwellora', type: 'Post Offer', rating: 'High' }

export interface Category {
  uuid: string
  name: string
  /** The position in the list, from 0. */
  order?: number
}

export type Figures = Partial<Record<'clicks' | 'active' | 'publishes' | 'trending', number | string>>

export interface Offer {
  uuid: string
  name: string
  description?: string
  price?: Amount
  /** The discount, as an amount. */
  price_off?: Amount
  percent_off?: Amount
  images?: string[] | null
  seller_name?: string
  seller_phone?: string
  seller_address?: string
  created_at?: string
  publish_from?: string | null
  publish_to?: string | null
  /** Who blocked the offer. Empty if it isn't blocked. */
  block_by?: unknown
}

export interface MarketCategory {
  market: Market
  category: Category
}

export const getPathUuids = ({ market, category }: MarketCategory) => [market.uuid, category.uuid] as const
