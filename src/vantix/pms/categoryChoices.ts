import { site } from '../frame/siteCaches'

export const categoryChoices = () => site.ppmCategory.map(({ uuid, Name }) => ({ value: uuid, label: Name }))
