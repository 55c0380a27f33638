import { type BufferAttribute, DynamicDrawUsage, InstancedBufferAttribute } from 'three'

/** For instances that move: written afresh every frame, as many as are in sight. */
export const dynamicAttribute = (itemSize: number, most: number): InstancedBufferAttribute =>
  new InstancedBufferAttribute(new Float32Array(itemSize * most), itemSize).setUsage(DynamicDrawUsage)

/** The rest of it stays where it is. */
export function uploadFirst(attribute: BufferAttribute, count: number): void {
  attribute.clearUpdateRanges()
  attribute.addUpdateRange(0, attribute.itemSize * count)
  attribute.needsUpdate = true
}
