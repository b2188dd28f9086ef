// Plain JavaScript, because the launcher needs it too.

/**
 * Ignores write errors on stdout and stderr, so that the program survives the end of its terminal.
 */
export function ignoreOutputErrors() {
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {});
}
