import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import type { Socket } from 'node:net';
import { platform } from 'node:process';
import { setTimeout as pause } from 'node:timers/promises';
import { Fault } from '../common/fault';

export interface Exit {
  code: number | null;
  signal: NodeJS.Signals | null;
  /** Set when the program could not be started at all. */
  error?: Error;
}

export interface ChildProgram {
  process: ChildProcess;
  /** Resolves when the process has ended; never rejects. */
  exited: Promise<Exit>;
  /** Asks the process to end, and kills it after the grace period. Resolves when it has ended. */
  stop(graceMs: number): Promise<void>;
}

/** On Windows npm is a script, which only a shell can start. Never pass it arguments that come from outside. */
const needsShell = (command: string) => platform === 'win32' && command === 'npm';

/** Starts a program, without a shell where that is possible. */
export function startProgram(command: string, args: string[], options: SpawnOptions = {}): ChildProgram {
  const shell = needsShell(command);
  const process = spawn(command, args, { ...options, shell });
  const exited = new Promise<Exit>((resolve) => {
    process.once('exit', (code, signal) => resolve({ code, signal }));
    process.once('error', (error) => resolve({ code: null, signal: null, error }));
  });
  return {
    process,
    exited,
    async stop(graceMs) {
      // `taskkill /t` ends the shell's children too.
      if (shell) spawn('taskkill', ['/pid', String(process.pid), '/t', '/f']).on('error', () => {});
      else process.kill('SIGTERM');
      const grace = setTimeout(() => process.kill('SIGKILL'), graceMs);
      await exited;
      clearTimeout(grace);
    },
  };
}

/** Whether there is a process with this id, whoever started it. */
export function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

/**
 * A shell script that waits for a line on its input. When the host dies, the input closes without one, and the script
 * ends the process whose id is its argument.
 */
const GUARD = `read -r _ && exit
kill "$1"
for second in 1 2 3 4 5; do sleep 1; kill -0 "$1" || exit; done
kill -9 "$1"`;

/** Makes the program end when the host ends, even if the host is killed. On Windows Node.js already does that. */
export function endWithHost({ process: { pid }, exited }: ChildProgram): void {
  if (!pid || process.platform === 'win32') return;
  const guard = spawn('sh', ['-c', GUARD, 'sh', String(pid)], {
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true, // Ctrl+C in a terminal must not end the guard first
  });
  const guardInput = guard.stdin as Socket;
  for (const handle of [guard, guardInput]) handle.on('error', () => {}).unref();
  void exited.then(() => guardInput.end('\n'));
}

/** Copies the program's output to the host's log, each chunk with the name as its prefix. */
export function logOutput(
  { process: { stdout, stderr } }: ChildProgram,
  name: string,
  error = console.error,
) {
  const log = (write: (line: string) => void) => (text: Buffer) => {
    if (String(text).trim()) write(`[${name}] ${String(text).trim()}`);
  };
  stdout?.on('data', log(console.log));
  stderr?.on('data', log(error));
}

/** The program exited without being stopped by the host. */
export class UnexpectedExit extends Fault {
  constructor({ code, signal }: Exit) {
    super([`exited unexpectedly (code ${code ?? signal})`, `arrêt inattendu (code ${code ?? signal})`]);
  }
}

const POLL_INTERVAL_MS = 200;

/**
 * Polls a starting program with `ask`, which returns null or rejects while the program isn't ready. Returns the first other
 * result. Rejects when the program ends, or when the signal is aborted; the caller then has to stop the program.
 */
export async function waitUntilReady<T>(
  { exited }: ChildProgram,
  ask: () => Promise<T | null>,
  signal?: AbortSignal,
): Promise<T> {
  let exit = null as Exit | null;
  void exited.then((result) => {
    exit = result;
  });
  while (!exit) {
    signal?.throwIfAborted();
    const result = await ask().catch(() => null);
    if (result !== null) return result;
    await pause(POLL_INTERVAL_MS);
  }
  throw exit.error ?? new UnexpectedExit(exit);
}

export interface ServerProgram<Result> {
  command: string;
  args: string[];
  /** Added to the host's own environment variables. */
  env?: Record<string, string>;
  /** The prefix of its output in the log. */
  name: string;
  /** Asks whether the process is ready: null, or a rejection, means not yet. */
  ask(pid: number | undefined): Promise<Result | null>;
  startTimeoutMs: number;
  /** Time between the request to end and the kill. */
  graceMs?: number;
}

/**
 * Starts a server program and waits until it is ready. A `Supervisor` can return `stop` and `ended` from its `open`. It then stops
 * the program with `stop`, and restarts it when `ended` reports a crash.
 */
export async function openServerProgram<Result>(server: ServerProgram<Result>, signal: AbortSignal) {
  const { command, args, env, name, ask, startTimeoutMs, graceMs = 3000 } = server;
  const program = startProgram(command, args, {
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  endWithHost(program);
  logOutput(program, name);
  const stop = () => program.stop(graceMs);
  const timeout = AbortSignal.timeout(startTimeoutMs);
  try {
    const result = await waitUntilReady(
      program,
      () => ask(program.process.pid),
      AbortSignal.any([signal, timeout]),
    );
    return { result, stop, ended: program.exited.then((exit) => new UnexpectedExit(exit)) };
  } catch (error) {
    await stop();
    const seconds = startTimeoutMs / 1000;
    throw timeout.aborted
      ? new Fault([`no answer within ${seconds} s`, `pas de réponse en ${seconds} s`])
      : error;
  }
}
