/**
 * What the home screen shows: a dashboard ("my-home-page"), the list of dashboards ("customize"), the builder
 * ("newhomepage"), the operations panel or a resident's own unit ("read"), or a menu ("list-view"). In the phone app,
 * administrators and supervisors see this menu until their default dashboard has loaded.
 */
export type HomeView = 'my-home-page' | 'customize' | 'newhomepage' | 'read' | 'list-view'
