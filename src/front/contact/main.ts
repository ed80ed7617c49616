/*
 * Starts the contact page as soon as this module is loaded.
 */
import { startContactPage } from './startContactPage'

startContactPage()
