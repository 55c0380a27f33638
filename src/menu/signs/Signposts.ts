import { type Camera, Group, type Raycaster, Vector3 } from 'three'
import { fileAddress } from '@/core/fileAddress'
import { type MenuParams, portraitParams } from '../params'
import type { Scenery, Turn } from '../scenery'
import { layOutMainPost, layOutSecondPost } from './layout'
import type { BoardIcon, MenuEntry } from './MenuEntry'
import { type Icon, paintFace } from './paintFace'
import { SignPost } from './SignPost'
import { mainStyle, secondaryStyle } from './signStyle'

/** The board that the player points at. */
export interface Pointed {
  readonly name: string
  /** Action of a click there. Null: the click only plays a coo. */
  readonly action: string | null
}

/** The two posts whose boards are the start menu. */
export class Signposts implements Scenery {
  readonly object = new Group()
  readonly #params: MenuParams
  readonly #camera: Camera
  readonly #turn: Turn
  #posts: readonly SignPost[] = []
  #entries: readonly MenuEntry[] = []
  #hovered: string | null = null
  #isPortrait = false
  /** Number of the latest call of `write`. Results of earlier calls are not shown. */
  #edition = 0

  constructor(params: MenuParams, camera: Camera, turn: Turn) {
    this.#params = params
    this.#camera = camera
    this.#turn = turn
  }

  /** Makes posts with boards for these entries. The old posts stay until the new ones are ready. */
  async write(entries: readonly MenuEntry[]): Promise<void> {
    const edition = ++this.#edition
    const params = this.#params
    const [mainLook, secondLook] = [mainStyle(params), secondaryStyle(params)]
    const letters = entries.map(({ text }) => text).join('')
    // If the font can't be loaded, the next family of its list is used.
    await document.fonts.load(mainLook.font, letters).catch(() => {})

    const viewRight = this.#camera.getWorldDirection(new Vector3()).cross(this.#camera.up)
    const [main, second] = [new SignPost(mainLook, viewRight), new SignPost(secondLook, viewRight, true)]
    const iconOf = new Map(entries.map(({ name, board }) => [name, board.icon]))
    for (const [post, records] of [
      [main, layOutMainPost(entries, params)],
      [second, layOutSecondPost(entries, params)],
    ] as const) {
      for (const record of records) {
        await this.#turn()
        const face = paintFace({ ...record, icon: await loadIcon(iconOf.get(record.name)) }, post.style)
        await this.#turn()
        post.addSign(record, face)
      }
    }
    if (edition !== this.#edition) return // the new posts were never drawn, so there is nothing to dispose of
    this.dispose()
    this.#posts = [main, second]
    this.#entries = entries
    this.object.add(main.group, second.group)
    this.fit(this.#isPortrait)
    this.hover(this.#hovered)
  }

  fit(isPortrait: boolean): void {
    this.#isPortrait = isPortrait
    if (!this.#posts.length) return
    const params = { ...this.#params, ...(isPortrait && portraitParams) }
    const [main, second] = this.#posts.map(({ group }) => group)
    main.position.y = params.poleY
    main.rotation.y = params.poleRotation
    main.scale.setScalar(params.poleScale)
    second.position.set(params.secondaryPoleX, params.secondaryPoleY, params.secondaryPoleZ)
    second.rotation.y = params.secondaryPoleRotation
    second.scale.setScalar(params.secondaryPoleScale)
  }

  /** Lets the board of this entry grow, and all others return to their normal size. */
  hover(name: string | null): void {
    this.#hovered = name
    for (const post of this.#posts) post.setHoveredSign(name)
  }

  pick(raycaster: Raycaster): Pointed | null {
    for (const hit of raycaster.intersectObject(this.object)) {
      for (const post of this.#posts) {
        const sign = post.signAt(hit)
        const entry = this.#entries.find(({ name }) => name === sign?.name)
        if (!sign || !entry) continue
        const iconAction = sign.isIcon && entry.board.icon?.action
        return { name: sign.name, action: iconAction || (entry.isActive ? sign.name : null) }
      }
    }
    return null
  }

  update(_time: number, dt: number): void {
    for (const post of this.#posts) post.update(dt, this.#params)
  }

  dispose(): void {
    for (const post of this.#posts) post.dispose()
  }
}

async function loadIcon(icon: BoardIcon | undefined): Promise<Icon | undefined> {
  if (!icon) return undefined
  const image = new Image()
  image.src = fileAddress(icon.src)
  try {
    await image.decode()
    return { image, height: icon.height }
  } catch (error) {
    console.warn(`Failed to load icon: ${icon.src}`, error)
    return undefined
  }
}
