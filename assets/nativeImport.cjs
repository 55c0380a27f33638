// Vite's module runner takes every import() for its own, and closes once its first module is loaded. This one is Node's.
module.exports = (url) => import(url)
