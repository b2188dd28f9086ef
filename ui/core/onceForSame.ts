/** Remembers the last answer while the arguments stay the same: several views share what one of them has worked out. */
export function onceForSame<Args extends readonly unknown[], Answer>(
  work: (...args: Args) => Answer,
): (...args: Args) => Answer {
  let last: { args: Args; answer: Answer } | null = null;
  return (...args) => {
    if (!last || args.some((arg, i) => arg !== last?.args[i])) last = { args, answer: work(...args) };
    return last.answer;
  };
}
