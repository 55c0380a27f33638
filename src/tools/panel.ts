import GUI from 'lil-gui'

/**
 * A control of a panel: its label, and the path of its value in the panel's record. A slider also has its minimum,
 * maximum and step, a list its choices. If the value is a function, the control is a button.
 */
export type Row =
  | readonly [label: string, path: string]
  | readonly [label: string, path: string, choices: readonly string[] | Readonly<Record<string, string | number>>]
  | readonly [label: string, path: string, least: number, most: number, step?: number]

export interface Folder {
  /** Title of the folder. Without one its rows appear in the parent folder. */
  readonly title?: string
  /**
   * Path at which the paths of the rows start, relative to the parent folder. A path with a leading slash starts at the
   * panel's record.
   */
  readonly at?: string
  readonly isOpen?: boolean
  /** Updates the displayed values in every frame. */
  readonly isLive?: boolean
  /** Applies changes only when a control is released, since they cost too much for every step of a slider. */
  readonly isSlow?: boolean
  readonly rows: readonly (Row | Folder)[]
}

/**
 * Creates a panel in an upper corner, over the game. The game keeps its keys, but gets no mouse events from the panel.
 * `level` is the panel's z-index.
 */
export function createPanel(title: string, width: number, side: 'left' | 'right', level: number): GUI {
  const gui = new GUI({ title, width })
  const { domElement } = gui
  Object.assign(domElement.style, { top: '10px', left: 'auto', right: 'auto', [side]: '10px', zIndex: level })
  domElement.style.maxHeight = 'calc(100vh - 20px)'
  gui.$title.style.flexShrink = '0' // the title keeps its height, however many controls follow
  for (const type of ['mousedown', 'click', 'wheel', 'touchstart']) {
    domElement.addEventListener(type, (event) => event.stopPropagation(), { passive: true })
  }
  gui.onChange(() => refresh(gui)).onOpenClose(refresh)
  domElement.addEventListener('click', () => {
    const focused = document.activeElement
    if (focused instanceof HTMLElement && focused.matches('button, [type=checkbox]')) focused.blur()
  })
  return gui
}

/** Displays the current values: a changed control may have changed others, and the game changes values too. */
export function refresh(gui: GUI): void {
  if (gui._closed) return // closed folders are refreshed when they open
  for (const control of gui.controllers) control.updateDisplay()
  for (const folder of gui.folders) refresh(folder)
}

/**
 * Adds the rows of a folder to a panel. `unread` has the paths of values that nothing reads: their controls are
 * disabled, like those without a value. `changed` is called with the path of each value that a control has changed.
 */
export function addRows(
  gui: GUI,
  folder: Folder,
  record: object,
  unread = new Set<string>(),
  changed = (_path: string) => {},
  around = '',
): void {
  const base = folder.at ? join(around, folder.at) : around
  for (const item of folder.rows) {
    if (isRow(item)) {
      const path = join(base, item[1])
      const control = addRow(gui, item, record, path, unread).listen(folder.isLive ?? false)
      control[folder.isSlow ? 'onFinishChange' : 'onChange'](() => changed(path))
    } else if (item.title === undefined) addRows(gui, item, record, unread, changed, base)
    else {
      const inner = gui.addFolder(item.title).open(item.isOpen ?? false)
      addRows(inner, item, record, unread, changed, base)
    }
  }
}

export const isRow = (item: Row | Folder): item is Row => Array.isArray(item)

export function join(base: string, path: string): string {
  if (path.startsWith('/')) return path.slice(1)
  return base ? `${base}.${path}` : path
}

/** The object that holds the value at a path such as "camera.baseOffset.x", and the value's name in it. */
function ownerOf(record: object, path: string): [owner: object | undefined, name: string] {
  const parts = path.split('.')
  const name = parts.pop() ?? ''
  return [parts.reduce<object | undefined>((owner, part) => owner && Reflect.get(owner, part), record), name]
}

function addRow(gui: GUI, [label, , ...range]: Row, record: object, path: string, unread: ReadonlySet<string>) {
  // The game may replace objects along the path, so every access follows the whole path.
  const cell = {
    get value(): unknown {
      const [owner, name] = ownerOf(record, path)
      return owner && Reflect.get(owner, name)
    },
    set value(value: unknown) {
      const [owner, name] = ownerOf(record, path)
      if (owner) Reflect.set(owner, name, value)
    },
  }
  const { value } = cell
  if (typeof value === 'function') return gui.add({ press: value.bind(ownerOf(record, path)[0]) }, 'press').name(label)
  if (value === undefined) return gui.add({ value: '–' }, 'value').name(label).disable()
  const [least, most, step] = range as [leastOrChoices?: number | object, most?: number, step?: number]
  const control = isColorText(value) ? gui.addColor(cell, 'value') : gui.add(cell, 'value', least, most, step)
  return control.name(label).disable(unread.has(path))
}

export const isColorText = (value: unknown): value is string =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value)
