import type { CapsuleLook } from '../capsuleParams'

/** The posed bird with feathers: nearly black, lit only from the side. */
export const darkPlumage: CapsuleLook = {
  pigeonSilhouetteBaseColor: '#000000',
  pigeonSilhouetteRoughness: 0,
  pigeonSilhouetteMetalness: 0,
  pigeonSilhouetteEmissive: '#1a1a1a',
  pigeonSilhouetteRimColor: '#000000',
  pigeonSilhouetteRimStrength: 3,
  pigeonSilhouetteRimPower: 8.31,
  pigeonSilhouetteRimAngle: -180,
  pigeonSilhouetteAmbientColor: '#a29696',
  pigeonSilhouetteAmbientIntensity: 0.94,
  pigeonSilhouetteKeyIntensity: 4,
  pigeonBodyTintEnabled: true,
  pigeonBodyTintMinY: 0.12,
  pigeonBodyTintMaxY: 1.85,
  pigeonBodyTintBlend: 0.5,
}

/** The posed bird as a black shape in front of a grey halo. */
export const heroBird: CapsuleLook = {
  ...darkPlumage,
  pigeonSilhouetteModel: './models/pigeon-posed-1772381242792.glb',
  pigeonSilhouetteGlow: true,
  pigeonSilhouetteGlowSize: 1.4,
  pigeonSilhouetteGlowColor: '#bababa',
  pigeonSilhouetteGlowIntensity: 1,
}
