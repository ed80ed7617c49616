/*
 * Starts the sign-in page as soon as this script runs.
 */
import { startSignInPage } from './startSignInPage'

void startSignInPage()
