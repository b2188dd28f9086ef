import type { Browser } from './browserProgram';

export interface HangOptions {
  /** Whether the page has a watch on, such as an anchor alarm. Without one, a hanging page is left alone. */
  isWatching(): boolean;
  /** Called when a hanging page is ended, with the time of its last answer in epoch milliseconds. */
  hung(lastAnswerMs: number): void;
  /** A page that answers nothing for so long hangs. Its longest work takes less, also on a slow computer. */
  patienceMs?: number;
}

const QUESTIONS = 18;

/**
 * Kills the browser if its page hangs during a watch, so that the window is reopened as after a crash. It counts unanswered
 * questions instead of the time, which also passes while the computer sleeps.
 */
export function endWhenHung(
  { devTools, page, program }: Browser,
  { isWatching, hung, patienceMs = 180_000 }: HangOptions,
): void {
  /** An open dialog, such as an alert, halts the page without a fault. A crashed page is reloaded after a pause. */
  let isHalted = false;
  for (const [event, halts] of [
    ['Page.javascriptDialogOpening', true],
    ['Page.javascriptDialogClosed', false],
    ['Inspector.targetCrashed', true],
    ['Inspector.targetReloadedAfterCrash', false],
  ] as const)
    devTools.on(event, (_, session) => {
      if (session.id === page.id) isHalted = halts;
    });

  let unanswered = 0;
  let lastAnswerMs = Date.now();
  const answered = () => {
    unanswered = 0;
    lastAnswerMs = Date.now();
  };
  const timer = setInterval(() => {
    if (isHalted || !isWatching()) return answered();
    if (unanswered === QUESTIONS) {
      console.error('[main] The page hangs. Its window is ended, and opened again');
      clearInterval(timer);
      hung(lastAnswerMs);
      program.process.kill('SIGKILL');
      return;
    }
    unanswered++;
    page.send('Runtime.evaluate', { expression: '0' }).then(answered, () => {}); // fails when the window has gone
  }, patienceMs / QUESTIONS);
  void program.exited.then(() => clearInterval(timer));
}
