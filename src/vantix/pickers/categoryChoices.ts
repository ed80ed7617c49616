import { site } from '../frame/siteCaches'
import { toNodeChoices } from '../records/node'

export const getCategoryChoices = () => toNodeChoices(site.ppmCategory)
