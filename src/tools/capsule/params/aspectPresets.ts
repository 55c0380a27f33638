/** A picture format that shops ask for, in pixels. A look of the same name may belong to it. */
export interface AspectPreset {
  readonly name: string
  readonly width: number
  readonly height: number
}

export const aspectPresets: readonly AspectPreset[] = [
  { name: 'Header', width: 920, height: 430 },
  { name: 'Header 2', width: 920, height: 430 },
  { name: 'Header Alt', width: 920, height: 430 },
  { name: 'Header Alt 2', width: 920, height: 430 },
  { name: 'Header Alt 3', width: 920, height: 430 },
  { name: 'Header Alt 4', width: 920, height: 430 },
  { name: 'Header Alt 5', width: 920, height: 430 },
  { name: 'Header Alt 6', width: 920, height: 430 },
  { name: 'Header Alt 7', width: 920, height: 430 },
  { name: 'Small', width: 462, height: 174 },
  { name: 'Main', width: 1232, height: 706 },
  { name: 'Vertical', width: 748, height: 896 },
  { name: 'Library Capsule', width: 600, height: 900 },
  { name: 'Library Hero', width: 3840, height: 1240 },
  { name: 'Library Logo', width: 1280, height: 720 },
  { name: 'Shortcut Icon', width: 512, height: 512 },
  { name: 'App Icon', width: 184, height: 184 },
  { name: 'Header Export', width: 6000, height: 2000 },
  { name: 'Logo', width: 4000, height: 2000 },
  { name: '16:9', width: 1920, height: 1080 },
  { name: '16:9 - With Logo', width: 1920, height: 1080 },
  { name: '16:9 - No Logo', width: 1920, height: 1080 },
]

/** Whether a format is an icon, which can also be saved as icon files. */
export const isIcon = (preset: string): boolean => preset === 'Shortcut Icon' || preset === 'App Icon'
