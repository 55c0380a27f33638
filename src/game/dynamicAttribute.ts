import { type BufferAttribute, DynamicDrawUsage, InstancedBufferAttribute } from 'three'

/** Creates an attribute for up to `most` instances that is written again in every frame. */
export const dynamicAttribute = (itemSize: number, most: number): InstancedBufferAttribute =>
  new InstancedBufferAttribute(new Float32Array(itemSize * most), itemSize).setUsage(DynamicDrawUsage)

/** Uploads only the first `count` items of an attribute to the GPU. */
export function uploadFirst(attribute: BufferAttribute, count: number): void {
  attribute.clearUpdateRanges()
  attribute.addUpdateRange(0, attribute.itemSize * count)
  attribute.needsUpdate = true
}
