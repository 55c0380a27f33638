// Vite's module runner takes every import() for its own, and is closed when its first module has been loaded. This one is Node's.
module.exports = (url) => import(url)
