/**
 * What the home screen shows: a dashboard ("my-home-page"), the list of dashboards ("customize"), the builder
 * ("newhomepage"), the operations panel ("read"), or the menu with which the phone app opens ("list-view").
 */
export type HomeView = 'my-home-page' | 'customize' | 'newhomepage' | 'read' | 'list-view'
