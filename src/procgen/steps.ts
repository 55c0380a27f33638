/** Does work that was cut into steps all at once: for tools, and for a game that hasn't begun. */
export function runSteps<Result>(work: Generator<void, Result>): Result {
  let step = work.next()
  while (!step.done) step = work.next()
  return step.value
}
