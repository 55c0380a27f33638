/**
 * Types the two draco3dgltf factories used here, their results left `unknown`.
 */
declare module 'draco3dgltf' {
  const draco: { createEncoderModule(): Promise<unknown>; createDecoderModule(): Promise<unknown> }
  export default draco
}
