import { zipSync } from 'fflate'
import type { CapsuleStage } from '../CapsuleStage'
import { capture } from './capture'
import { slugifyLabel } from './fileNames'
import { ICNS_SIZES, writeIcns } from './icns'
import { save } from './save'
import { waitForAll } from './waitForAll'

const LINUX_SIZES = [16, 24, 32, 48, 64, 96, 128, 256, 512]

interface Icon {
  readonly size: number
  readonly png: Uint8Array<ArrayBuffer>
}

export async function exportMacIcon(stage: CapsuleStage): Promise<void> {
  const icons = await drawIcons(stage, ICNS_SIZES)
  if (icons.length)
    save(
      new Blob([writeIcns(icons)], { type: 'application/octet-stream' }),
      `dunmerrow_icon_${slugifyLabel(stage.format.name)}.icns`,
    )
}

export async function exportLinuxIcons(stage: CapsuleStage): Promise<void> {
  const icons = await drawIcons(stage, LINUX_SIZES)
  const files = icons.map(({ size, png }) => [`icon_${size}x${size}.png`, png])
  if (icons.length)
    save(
      new Blob([zipSync(Object.fromEntries(files), { level: 0 })], { type: 'application/zip' }), // PNGs are compressed
      `dunmerrow_linux_icons_${slugifyLabel(stage.format.name)}.zip`,
    )
}

/** Draws the icon in all these sizes. Leaves out those that could not be drawn. */
async function drawIcons(stage: CapsuleStage, sizes: readonly number[]): Promise<Icon[]> {
  if (!(await waitForAll(stage))) return []
  const icons: Icon[] = []
  for (const size of sizes) {
    const png = await renderAtSize(stage, size)
    if (png) icons.push({ size, png: new Uint8Array(await png.arrayBuffer()) })
  }
  if (!icons.length) alert('Failed to render icon sizes.')
  return icons
}

async function renderAtSize(stage: CapsuleStage, side: number): Promise<Blob | null> {
  try {
    const { png, size } = await capture(stage, { width: side, height: side }, () => stage.drawForFile())
    return size.width === side ? png : null
  } catch (error) {
    console.error('renderAtSize failed:', error)
    return null
  }
}
