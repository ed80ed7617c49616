// Some browsers offer to install a page only when it has a worker. This one takes no requests: many of the services'
// reads change data, so nothing may be answered from a cache.
self.addEventListener('install', () => self.skipWaiting())
