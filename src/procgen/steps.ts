/** Does work that is divided into steps all at once: for tools, and before a game has begun. */
export function runSteps<Result>(work: Generator<void, Result>): Result {
  let step = work.next()
  while (!step.done) step = work.next()
  return step.value
}
