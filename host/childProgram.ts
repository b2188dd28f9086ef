import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import type { Socket } from 'node:net';

export interface Exit {
  code: number | null;
  signal: NodeJS.Signals | null;
  /** Set when the program could not be started at all. */
  error?: Error;
}

export interface ChildProgram {
  process: ChildProcess;
  /** How it ended; never rejects. */
  exited: Promise<Exit>;
  /** Asks it to end, and ends it after the grace period. Completes when it is gone. */
  stop(graceMs: number): Promise<void>;
}

/** Starts a program that belongs to the host, without a shell. */
export function startProgram(command: string, args: string[], options: SpawnOptions = {}): ChildProgram {
  const process = spawn(command, args, options);
  const exited = new Promise<Exit>((resolve) => {
    process.once('exit', (code, signal) => resolve({ code, signal }));
    process.once('error', (error) => resolve({ code: null, signal: null, error }));
  });
  return {
    process,
    exited,
    async stop(graceMs) {
      process.kill('SIGTERM');
      const grace = setTimeout(() => process.kill('SIGKILL'), graceMs);
      await exited;
      clearTimeout(grace);
    },
  };
}

/** Waits for a line. When its input ends without one, whoever held the other end is gone, and so must the program be. */
const GUARD = `read -r _ && exit
kill "$1"
for second in 1 2 3 4 5; do sleep 1; kill -0 "$1" || exit; done
kill -9 "$1"`;

/** Ends the program also when this one is killed and can no longer do it. Windows does that by itself. */
export function endWithUs({ process: { pid }, exited }: ChildProgram): void {
  if (!pid || process.platform === 'win32') return;
  const guard = spawn('sh', ['-c', GUARD, 'sh', String(pid)], {
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true, // Ctrl+C in a terminal must not end the guard first
  });
  const line = guard.stdin as Socket;
  for (const part of [guard, line]) part.on('error', () => {}).unref();
  void exited.then(() => line.end('\n'));
}
