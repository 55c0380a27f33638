import type GUI from 'lil-gui'

/** Adds a search field above all folders, which hides everything that doesn't match. */
export function addSearch(gui: GUI): void {
  const field = document.createElement('input')
  field.type = 'search'
  field.placeholder = 'Search settings… (Esc to clear)'
  field.style.cssText = `
    position: sticky; top: 0; z-index: 1; box-sizing: border-box; width: 100%; height: 28px; padding: 0 8px;
    color: var(--text-color); font: inherit; background: var(--widget-color); border: 1px solid transparent`
  const highlight = () => {
    field.style.borderColor = field.matches(':focus') ? 'var(--number-color)' : 'transparent'
  }
  field.addEventListener('focus', highlight)
  field.addEventListener('blur', highlight)
  field.addEventListener('input', () => filterAll(gui, field.value))
  for (const type of ['keydown', 'keyup'] as const) {
    field.addEventListener(type, (event) => {
      event.stopPropagation() // typed letters must control neither the console nor the bird
      if (event.key !== 'Escape') return
      field.value = ''
      filterAll(gui, '')
      field.blur()
    })
  }
  gui.$children.prepend(field)
}

export function filterAll(gui: GUI, text: string): void {
  const query = text.trim().toLowerCase()
  for (const folder of gui.folders) filterFolder(folder, query)
}

/** Hides controls that don't match, and opens folders with a match. Returns whether there is one. */
function filterFolder(folder: GUI, query: string): boolean {
  const matches = (text: string) => text.toLowerCase().includes(query)
  const isNamed = matches(folder._title)
  let found = query === ''
  for (const control of folder.controllers) {
    const isShown = isNamed || matches(control._name)
    control.show(isShown)
    found ||= isShown
  }
  for (const inner of folder.folders) found = filterFolder(inner, query) || found
  folder.show(found)
  if (found && query) folder.open()
  return found
}
