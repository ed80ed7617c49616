// Some browsers offer to install a page only if it has a service worker. This one handles no requests and caches
// nothing, because many GET requests to the services change data.
self.addEventListener('install', () => self.skipWaiting())
