// Plain JavaScript, because the launcher needs it too.

/**
 * Lets this program go on when nobody reads its output any more, as after the death of its terminal. Each line would otherwise
 * be an error of its own.
 */
export function outliveOutput() {
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {});
}
