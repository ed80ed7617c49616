import { sampleUsers, SOCIETIES } from './accounts/people'
import { sampleSignIns } from './accounts/routes'
import { sampleHelpDesk } from './complaints/history'
import type { Reply } from './core/route'
import { sampleComments } from './maintenance/comments'
import { sampleForms } from './maintenance/forms'
import { sampleGraph } from './maintenance/sampleGraph'
import { sampleSiteRecords } from './maintenance/sites'
import { sampleNotifications } from './notifications/routes'
import { sampleSociety } from './society/records'

/** Everything that the demo site knows. Each area keeps its sample records beside its routes. */
export function sampleSite() {
  const graph = sampleGraph()
  return {
    societies: structuredClone(SOCIETIES),
    society: sampleSociety(),
    users: sampleUsers(),
    signIns: sampleSignIns(),
    /** Uploaded files by their path below AWS_S3_URL. */
    files: new Map<string, Reply>(),
    siteRecords: sampleSiteRecords(),
    graph,
    comments: sampleComments(graph),
    forms: sampleForms(),
    notifications: sampleNotifications(),
    helpDesk: sampleHelpDesk(),
  }
}

export type Site = ReturnType<typeof sampleSite>
