import { startSignInPage } from './startSignInPage'

startSignInPage()
