import { site } from '../frame/siteCaches'
import { toNodeChoices } from '../records/node'

export const getPmCategoryChoices = () => toNodeChoices(site.ppmCategory)
