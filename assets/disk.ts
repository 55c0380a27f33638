import { constants, existsSync } from 'node:fs'
import { copyFile, mkdir, readdir, rename, stat, writeFile } from 'node:fs/promises'
import { dirname, join, sep } from 'node:path'

export const isFile = (path: string): Promise<boolean> =>
  stat(path).then(
    (entry) => entry.isFile(),
    () => false,
  )

/** Paths of all files below a folder, relative to it. */
export async function filesBelow(folder: string): Promise<string[]> {
  if (!existsSync(folder)) return []
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  return entries
    .filter((entry) => entry.isFile() && !entry.name.endsWith('.part') && !entry.name.startsWith('.'))
    .map((entry) =>
      join(entry.parentPath, entry.name)
        .slice(folder.length + 1)
        .split(sep)
        .join('/'),
    )
    .sort()
}

/** Copies files into a folder. `files`: the file to copy, by its new path. */
export async function copyAll(files: ReadonlyMap<string, string>, folder: string): Promise<void> {
  const left = [...files]
  const copyOn = async () => {
    for (let next = left.pop(); next; next = left.pop()) {
      const [path, file] = next
      await mkdir(dirname(join(folder, path)), { recursive: true })
      await copyFile(file, join(folder, path), constants.COPYFILE_FICLONE)
    }
  }
  await Promise.all(Array.from({ length: 16 }, copyOn))
}

/** Writes a file under another name, and renames it when it is whole: an interrupted run leaves no broken file. */
export async function putFile(file: string, content: string | Uint8Array): Promise<void> {
  await mkdir(dirname(file), { recursive: true })
  const draft = `${file}.${crypto.randomUUID()}.part` // several servers of one process may make the same file
  await writeFile(draft, content)
  await rename(draft, file)
}
