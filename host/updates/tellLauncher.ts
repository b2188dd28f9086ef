import { type ChildProcess, spawn } from 'node:child_process';

/** Messages to the launcher (`tools/launch.mjs`), which rolls back a broken update and restarts a program that crashes. */
export type LauncherMessage =
  /** The window is open. */
  | 'opened'
  /** The page works: an update on trial is kept. */
  | 'works'
  /** No version could open a window here, for instance without a screen: this says nothing about an update on trial. */
  | 'undecided'
  /** The program ends to be started again, as after an update. */
  | 'restart'
  /** A watch is on: restart the program if it crashes. */
  | 'watching'
  /** The window is lost during a watch. If the program crashes too, the watch counts as interrupted from this moment. */
  | 'blind'
  /** No watch is on. */
  | 'idle';

/** The messages sent so far, without duplicates: a repeated one moves to the end. A replacement launcher gets them at its start. */
const sentMessages = new Set<LauncherMessage>();
/** The launcher that this program has started because the original one had died. */
let replacement: ChildProcess | null = null;

/** Resolves when the message is sent, or at once without a launcher. */
export function tellLauncher(message: LauncherMessage): Promise<void> {
  sentMessages.delete(message);
  sentMessages.add(message);
  const launcher = replacement ?? process;
  return new Promise((resolve) => {
    if (launcher.send) launcher.send(message, undefined, undefined, () => resolve());
    else resolve();
  });
}

/**
 * Delay before a dead launcher is replaced. If launcher and program were killed together, this program ends within that time.
 */
const REPLACE_DELAY_MS = 3000;
/** Delay before a replacement launcher that has died is replaced too. */
const NEXT_TRY_MS = 60_000;

/** Starts a new launcher when this program's own one dies: without it a crashed program isn't restarted. */
export function replaceDeadLauncher(): void {
  const program = process.env.BRIVANTA_LAUNCHER;
  if (!program) return;
  const replace = () => {
    console.error('[main] The launcher has stopped unexpectedly and is restarted.');
    const launcher = spawn(process.execPath, [program, ...process.argv.slice(2)], {
      stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
      // The messages aren't sent by IPC: if this program died before the launcher listened, the launcher would never learn of a
      // watch.
      env: { ...process.env, BRIVANTA_TAKES_OVER: ['running', ...sentMessages].join() },
      windowsHide: true,
    });
    replacement = launcher;
    launcher.on('error', (error) => console.error('[main] No launcher:', error.message));
    launcher.once('exit', () => setTimeout(replace, NEXT_TRY_MS));
  };
  process.once('disconnect', () => setTimeout(replace, REPLACE_DELAY_MS));
}
