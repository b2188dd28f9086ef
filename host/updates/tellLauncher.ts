import { type ChildProcess, spawn } from 'node:child_process';

/**
 * What the launcher hears of this program. An update counts as good when its page `works`. When no version could do better,
 * because the program runs already or there is no screen, nothing is `decided`. A program that dies while it is `watching`
 * is started again, also when its window was lost before: nobody watches since then (`blind`). Without a launcher nobody hears it.
 */
export type LauncherNews = 'opened' | 'works' | 'undecided' | 'restart' | 'watching' | 'blind' | 'idle';

/** The latest of each kind, in their order: a new launcher has to hear them too. */
const told = new Set<LauncherNews>();
let successor: ChildProcess | null = null;

export function tellLauncher(news: LauncherNews): Promise<void> {
  told.delete(news);
  told.add(news);
  const launcher = successor ?? process;
  return new Promise((resolve) => {
    if (launcher.send) launcher.send(news, undefined, undefined, () => resolve());
    else resolve();
  });
}

/** Whoever ends launcher and program together has ended this one by then. */
const ENDING_TOGETHER_MS = 3000;
/** After one that has ended too. */
const NEXT_TRY_MS = 60_000;

/** Starts another launcher when this program's own one dies: without it nobody would bring the program back. */
export function replaceDeadLauncher(): void {
  const program = process.env.BRIVANTA_LAUNCHER;
  if (!program) return;
  const replace = () => {
    console.error('[main] The launcher has died. Another one takes its place.');
    successor = spawn(process.execPath, [program, ...process.argv.slice(2)], {
      stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
      env: { ...process.env, BRIVANTA_TAKES_OVER: '1' },
      windowsHide: true,
    });
    successor.on('error', (error) => console.error('[main] No launcher:', error.message));
    successor.once('exit', () => setTimeout(replace, NEXT_TRY_MS));
    for (const news of told) successor.send(news, () => {});
  };
  process.once('disconnect', () => setTimeout(replace, ENDING_TOGETHER_MS));
}
