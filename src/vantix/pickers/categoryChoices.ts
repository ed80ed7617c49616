import { site } from '../frame/siteCaches'
import { choicesOf } from '../records/node'

export const categoryChoices = () => choicesOf(site.ppmCategory)
