import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';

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
