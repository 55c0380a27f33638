/** Returns a function that gives 0 to count - 1 in random order, again and again, and never one twice in a row. */
export function createShuffle(count: number): () => number {
  let bag: number[] = []
  let last = -1
  return () => {
    if (!bag.length) {
      bag = Array.from({ length: count }, (_, i) => i)
      for (let i = count - 1; i > 0; i--) swap(bag, i, Math.floor(Math.random() * (i + 1)))
      if (bag[0] === last && count > 1) swap(bag, 0, 1)
    }
    last = bag.shift() as number
    return last
  }
}

function swap(list: number[], a: number, b: number): void {
  ;[list[a], list[b]] = [list[b], list[a]]
}
