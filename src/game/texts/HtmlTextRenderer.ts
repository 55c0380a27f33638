import { type Camera, MathUtils, type Object3D, Vector3 } from 'three'
import { isMobile } from '@/core/device/DevicePerformance'
import { GameConstants } from '@/core/GameConstants'
import { useGameStore } from '@/state/store'
import { type ClueDrift, driftOpacity, followPigeon, glide, keepInside, newDrift } from './clueDrift'
import { worldToScreen } from './ScreenUtils'
import './texts.css'

/** Text over the head of a pigeon. A reply fades out there, while a clue stays on the screen to its end. */
export interface HtmlTextEntry {
  readonly element: HTMLElement
  /** What the pigeon says, without the second line of a clue. */
  readonly words: string
  readonly pigeon: Object3D
  readonly isClue: boolean
  readonly createdAt: number // ms
  readonly duration: number // ms
  /** Point over which the text is shown. That of a reply follows the pigeon slowly. */
  readonly anchor: Vector3
  /** How much higher a reply is shown so that it doesn't cover others, in pixels. */
  readonly lift: number
  bobOffset: number // radians
  /** Position of a clue on the screen; null for a reply. */
  readonly drift: ClueDrift | null
  /** Size in pixels as last measured, and the width of the window at that time. */
  readonly size: { width: number; height: number; window: number }
  /** Visibility as last written to the page; null before the first time. */
  shown: boolean | null
  /** Opacity as last written to the page. */
  opacity: string
}

const POOL_SIZE = 30
/** Distance between a pigeon's head and its text, in pixels. */
const GAP = 6
const pool: HTMLElement[] = []
const point = new Vector3()

/** Shows a text over a pigeon. Null if a reply is dropped because there are too many texts. */
export function createHtmlText(
  text: string,
  pigeon: Object3D,
  camera: Camera,
  texts: HtmlTextEntry[],
  { isClue = false, subLabel = '' } = {},
): HtmlTextEntry | null {
  const constants = GameConstants.HTML_TEXT
  if (!isClue && texts.length >= constants.MAX_ACTIVE_TEXTS) return null
  const element = pool.pop() ?? document.createElement('div')
  element.textContent = text
  element.className = `world-text ${isClue ? 'pigeon-clue-text' : 'pigeon-reply-text'}`
  const scale = Math.max(0.65, innerWidth / 1920) * (isClue ? 1 : useGameStore().pigeonTextScale || 1)
  const fontSize = Math.round((isClue ? constants.CLUE_FONT_SIZE : constants.FONT_SIZE) * scale)
  element.style.fontSize = `${fontSize}px`
  element.style.opacity = isClue ? '1' : '0'
  element.style.transitionDuration = `${constants.FADE_TRANSITION_MS}ms`
  element.style.setProperty('--outline', isClue ? constants.CLUE_BORDER_COLOR : 'var(--ink)')
  if (isClue) addWobbleFilter()
  if (isClue && subLabel) {
    const line = document.createElement('small')
    line.textContent = subLabel
    line.style.fontSize = `${Math.round(fontSize * constants.CLUE_SUBLABEL_SCALE)}px`
    element.append(line)
  }

  const anchor = headOf(pigeon, new Vector3())
  const seen = worldToScreen(anchor, camera)
  element.style.display = seen ? 'block' : 'none'
  if (seen) element.style.transform = placeAbove(seen, GAP, isClue ? 1 : replyScale(anchor, camera))
  document.body.append(element)
  const entry: HtmlTextEntry = {
    element,
    words: text,
    pigeon,
    isClue,
    createdAt: performance.now(),
    duration: isClue ? constants.CLUE_DURATION : constants.DURATION,
    anchor,
    lift: isClue || !seen ? 0 : findRoom(element, texts),
    bobOffset: 0,
    drift: isClue ? newDrift(isMobile() ? 1 : 1.4) : null,
    size: { width: 0, height: 0, window: 0 },
    shown: null,
    opacity: '',
  }
  texts.push(entry)
  markClues(texts)
  return entry
}

/** Call once per frame: moves the texts, and removes those whose time is over. */
export function updateHtmlTexts(texts: HtmlTextEntry[], camera: Camera, dt: number): void {
  const now = performance.now()
  for (let i = texts.length - 1; i >= 0; i--) {
    const text = texts[i]
    if (now - text.createdAt >= text.duration + GameConstants.HTML_TEXT.FADE_TRANSITION_MS) {
      release(text.element)
      texts.splice(i, 1)
    } else if (text.drift) moveClue(text, text.drift, camera, dt, now)
    else moveReply(text, camera, dt, now)
  }
  markClues(texts)
}

export function cleanupAllHtmlTexts(texts: HtmlTextEntry[]): void {
  for (const { element } of texts) release(element)
  texts.length = 0
  markClues(texts)
}

/** Shows or hides all texts. They are hidden while the game is paused or behind the briefing. */
export function setHtmlTextsVisible(visible: boolean): void {
  document.body.classList.toggle('world-texts-hidden', !visible)
}

function moveReply(text: HtmlTextEntry, camera: Camera, dt: number, now: number): void {
  const { anchor } = text
  const head = headOf(text.pigeon, point)
  const scale = replyScale(head, camera)
  const behind = anchor.distanceTo(head)
  const step = GameConstants.HTML_TEXT.TEXT_MAX_SPEED * dt
  anchor.lerp(head, behind > step ? step / behind : 1)
  const seen = bob(text, camera, dt)
  const wasShown = text.shown === true
  show(text, seen !== null)
  if (!seen) return
  text.element.style.transform = placeAbove(seen, GAP + text.lift, scale)
  if (wasShown) setOpacity(text, fadeOf(text, now)) // invisible in its first frame, so that it fades in
}

function moveClue(text: HtmlTextEntry, drift: ClueDrift, camera: Camera, dt: number, now: number): void {
  const page = { width: innerWidth, height: innerHeight }
  followPigeon(drift, bob(text, camera, dt), page, now)
  glide(drift, dt)
  show(text, true)
  if (text.size.window !== page.width) {
    text.size.width = text.element.offsetWidth
    text.size.height = text.element.offsetHeight
    text.size.window = page.width
  }
  keepInside(drift, text.size, page)
  const place = `translate(${drift.x.toFixed(1)}px, ${drift.y.toFixed(1)}px)`
  text.element.style.transform = `${place} translate(-50%, -50%) scale(${drift.scale.toFixed(2)})`
  setOpacity(text, drift.detachedAt === null ? fadeOf(text, now) : driftOpacity(drift, now))
}

const replyScale = (head: Vector3, { position }: Camera): number =>
  MathUtils.mapLinear(MathUtils.clamp(position.distanceTo(head), 15, 80), 15, 80, 1.8, 0.75)

/** How far a new reply must move up so that it covers no other, in pixels. */
function findRoom(element: HTMLElement, texts: readonly HtmlTextEntry[]): number {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  const others = texts
    .filter(({ isClue, shown }) => shown && !isClue)
    .map((text) => text.element.getBoundingClientRect())
  let lift = 0
  for (const other of others.sort((a, b) => b.bottom - a.bottom)) {
    const isCovered = other.left < right && other.right > left && other.top < bottom - lift && other.bottom > top - lift
    if (isCovered) lift = bottom - other.top
  }
  return lift
}

const headOf = (pigeon: Object3D, target: Vector3): Vector3 => {
  pigeon.getWorldPosition(target)
  target.y += GameConstants.HTML_TEXT.Y_OFFSET
  return target
}

/** Lets a text bob over its anchor. Returns its position on the screen; null if that is off screen. */
function bob(text: HtmlTextEntry, camera: Camera, dt: number) {
  text.bobOffset += GameConstants.HTML_TEXT.BOB_SPEED * dt
  point.copy(text.anchor)
  point.y += Math.sin(text.bobOffset) * GameConstants.HTML_TEXT.BOB_HEIGHT
  return worldToScreen(point, camera)
}

const placeAbove = ({ x, y }: { x: number; y: number }, gap: number, scale: number): string =>
  `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px) translate(-50%, calc(-100% - ${gap}px)) scale(${scale.toFixed(2)})`

function fadeOf({ createdAt, duration }: HtmlTextEntry, now: number): number {
  const { FADE_START } = GameConstants.HTML_TEXT
  return MathUtils.clamp(1 - ((now - createdAt) / duration - FADE_START) / (1 - FADE_START), 0, 1)
}

function show(text: HtmlTextEntry, visible: boolean): void {
  if (text.shown === visible) return
  text.shown = visible
  text.element.style.display = visible ? 'block' : 'none'
}

function setOpacity(text: HtmlTextEntry, opacity: number): void {
  const written = opacity.toFixed(2)
  if (text.opacity !== written) text.element.style.opacity = text.opacity = written
}

function release(element: HTMLElement): void {
  element.remove()
  if (pool.length < POOL_SIZE) pool.push(element)
}

let areCluesMarked = false

/** Marks the page while there is a clue, so that other signs make room for it. */
function markClues(texts: readonly HtmlTextEntry[]): void {
  const hasClue = texts.some(({ isClue }) => isClue)
  if (hasClue === areCluesMarked) return
  areCluesMarked = hasClue
  document.body.classList.toggle('clue-text-active', hasClue)
}

/** Adds the SVG filter with which clues tremble as if seen through warm air. */
function addWobbleFilter(): void {
  if (document.getElementById('clue-wobble')) return
  document.body.insertAdjacentHTML(
    'beforeend',
    `<svg width="0" height="0" style="position: absolute" aria-hidden="true">
      <filter id="clue-wobble" x="-10%" y="-10%" width="120%" height="120%">
        <feTurbulence type="turbulence" baseFrequency="0.03" numOctaves="2" result="noise">
          <animate attributeName="seed" from="0" to="30" dur="10s" repeatCount="indefinite" />
        </feTurbulence>
        <feDisplacementMap in="SourceGraphic" in2="noise" scale="${GameConstants.HTML_TEXT.CLUE_WOBBLE_SCALE}"
          xChannelSelector="R" yChannelSelector="G" />
      </filter>
    </svg>`,
  )
}
