import GUI from 'lil-gui'

/**
 * A control: its label, and where the panel's record has its value. Of a slider least, most and step follow, of a list its
 * choices. The value may also be a function: then it is a button.
 */
export type Row =
  | readonly [label: string, path: string]
  | readonly [label: string, path: string, choices: readonly string[] | Readonly<Record<string, string | number>>]
  | readonly [label: string, path: string, least: number, most: number, step?: number]

export interface Folder {
  /** Without one, its rows stand in the folder around it. */
  readonly title?: string
  /** Where its paths begin, as seen from the folder around it. With a slash in front a path begins at the record itself. */
  readonly at?: string
  readonly isOpen?: boolean
  /** Its rows show in every frame what the game has. */
  readonly isLive?: boolean
  /** Its changes take effect when a control is let go: they cost too much for every step of a slider. */
  readonly isSlow?: boolean
  readonly rows: readonly (Row | Folder)[]
}

/** Fixed to a corner over the game, which keeps its keys, and feels no mouse over the panel. */
export function createPanel(title: string, width: number, side: 'left' | 'right', level: number): GUI {
  const gui = new GUI({ title, width })
  const { domElement } = gui
  Object.assign(domElement.style, { top: '10px', left: 'auto', right: 'auto', [side]: '10px', zIndex: level })
  domElement.style.maxHeight = 'calc(100vh - 20px)'
  gui.$title.style.flexShrink = '0' // by however many controls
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

/** A change of one value may have changed others, and so does the game. */
export function refresh(gui: GUI): void {
  if (gui._closed) return // until somebody looks
  for (const control of gui.controllers) control.updateDisplay()
  for (const folder of gui.folders) refresh(folder)
}

/**
 * `unread`: paths of values of which nothing takes notice. Their rows are grey, as those without a value. `changed` is
 * told which value has been changed by its control.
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

/** The record that has the last name of a path such as "camera.baseOffset.x", and that name. */
function ownerOf(record: object, path: string): [owner: object | undefined, name: string] {
  const way = path.split('.')
  const name = way.pop() ?? ''
  return [way.reduce<object | undefined>((owner, part) => owner && Reflect.get(owner, part), record), name]
}

function addRow(gui: GUI, [label, , ...range]: Row, record: object, path: string, unread: ReadonlySet<string>) {
  // The game may replace records along the way, so it is gone anew each time.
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
