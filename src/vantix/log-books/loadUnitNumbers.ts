/*
 * Collects the distinct flat numbers of the users and keeps them in `site.UNIT_DISPLAY`, so that
 * later calls need no request.
 */
import { getRowsOrThrow } from '@/common/http/reply'
import { DWLService, type SiteUser } from '../api/DWLService'
import { site } from '../frame/siteCaches'

export async function loadUnitNumbers(): Promise<string[]> {
  if (!site.UNIT_DISPLAY) {
    const users = getRowsOrThrow<SiteUser>(await DWLService.getAllUsers())
    // The empty array makes `flatMap` skip users without a flat.
    site.UNIT_DISPLAY = [...new Set(users.flatMap(({ flat_no }) => flat_no || []))]
  }
  return site.UNIT_DISPLAY
}
