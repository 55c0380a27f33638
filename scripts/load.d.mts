export const projectRoot: string
export function load<Module = Record<string, unknown>>(file: string, root?: string): Promise<Module>
