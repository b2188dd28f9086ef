import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import type { Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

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

/** A program that nobody has stopped is gone. */
export class EndedByItself extends Error {
  constructor({ code, signal }: Exit) {
    super(`exited unexpectedly (code ${code ?? signal})`);
  }
}

const ASK_AGAIN_MS = 200;

/**
 * What a program answers once it is ready: until then `ask` gives null or fails. Rejects when the program ends before,
 * and when the signal is raised; the program then still has to be stopped.
 */
export async function firstAnswer<T>(
  { exited }: ChildProgram,
  ask: () => Promise<T | null>,
  signal?: AbortSignal,
): Promise<T> {
  let exit = null as Exit | null;
  void exited.then((how) => {
    exit = how;
  });
  while (!exit) {
    signal?.throwIfAborted();
    const answer = await ask().catch(() => null);
    if (answer !== null) return answer;
    await pause(ASK_AGAIN_MS);
  }
  throw exit.error ?? new EndedByItself(exit);
}

export interface ServerProgram<Answer> {
  command: string;
  args: string[];
  /** Added to the host's own. */
  env?: Record<string, string>;
  /** Stands in brackets before what the program says. */
  name: string;
  /** Asks the program whether it is ready: null or a failure means not yet. */
  ask(): Promise<Answer | null>;
  /** How long it may take to get ready. */
  patienceMs: number;
  /** How long it may take to end. */
  graceMs?: number;
}

/**
 * Starts a program that serves, and waits until it is ready. A `Supervisor` hands `stop` and `ended` on from its `open`:
 * then the program is started again when it dies, and none is left behind.
 */
export async function openServerProgram<Answer>(server: ServerProgram<Answer>, signal: AbortSignal) {
  const { command, args, env, name, ask, patienceMs, graceMs = 3000 } = server;
  const program = startProgram(command, args, {
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  endWithUs(program);
  const log = (write: (line: string) => void) => (text: Buffer) => {
    if (String(text).trim()) write(`[${name}] ${String(text).trim()}`);
  };
  program.process.stdout?.on('data', log(console.log));
  program.process.stderr?.on('data', log(console.error));
  const stop = () => program.stop(graceMs);
  const patience = AbortSignal.timeout(patienceMs);
  try {
    const answer = await firstAnswer(program, ask, AbortSignal.any([signal, patience]));
    return { answer, stop, ended: program.exited.then((exit) => new EndedByItself(exit)) };
  } catch (error) {
    await stop();
    throw patience.aborted ? new Error(`no answer within ${patienceMs / 1000} s`) : error;
  }
}
