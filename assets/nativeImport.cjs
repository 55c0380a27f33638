// Node's own import(). Vite's module runner replaces it in other modules, and closes once its first module is loaded.
module.exports = (url) => import(url)
