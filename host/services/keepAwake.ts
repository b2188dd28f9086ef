import { setTimeout as pause } from 'node:timers/promises';
import { type ChildProgram, startProgram } from '../childProgram';
import { type BridgeOf, type LocalService, question } from '../localService';

/** Keeps the computer awake while a watch is on: the browser's own lock ends when its window is minimised or covered. */
export const service = () => {
  const holder = sleepHolder();
  return {
    runs: { start() {}, stop: () => void holder.hold(false) },
    bridge: {
      /** Whether the computer is held awake, when that is wanted. */
      keepAwake: question('power:keepAwake', (isWanted: boolean) => holder.hold(isWanted)),
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

/**
 * ES_CONTINUOUS and ES_SYSTEM_REQUIRED. The state belongs to its thread, and so ends with the program. Some companies allow
 * PowerShell no such call: unless it stops at errors, it would go on and seem to hold.
 */
const WINDOWS_STATE = 0x80000001;
const WINDOWS_SCRIPT = `$ErrorActionPreference = 'Stop'
$power = Add-Type -PassThru -Namespace Brivanta -Name Power -MemberDefinition '[DllImport("kernel32.dll")] public static extern uint SetThreadExecutionState(uint state);'
if ($power::SetThreadExecutionState(${WINDOWS_STATE}) -eq 0) { exit 1 }
while ($true) { Start-Sleep -Seconds 3600 }`;

/** Programs that hold off sleep for as long as they run. `cat` ends with its input, also when the host is killed. */
const HOLDERS: Partial<Record<NodeJS.Platform, readonly [program: string, ...args: string[]]>> = {
  linux: ['systemd-inhibit', '--what=idle:sleep', '--who=Brivanta', '--why=A watch is on', 'cat'],
  darwin: ['caffeinate', '-i', 'cat'],
  win32: ['powershell', '-NoProfile', '-NonInteractive', '-Command', WINDOWS_SCRIPT],
};

/** One that can't hold off sleep ends at once; PowerShell has to compile its call first. */
const REFUSED_WITHIN_MS = process.platform === 'win32' ? 15_000 : 2000;
const GRACE_MS = 1000;

export function sleepHolder(holders = HOLDERS) {
  let running: ChildProgram | null = null;
  return {
    async hold(isWanted: boolean): Promise<boolean> {
      if (!isWanted) {
        running?.process.stdin?.end();
        await running?.stop(GRACE_MS);
        return false;
      }
      const [program, ...args] = holders[process.platform] ?? [];
      if (!program) return false;
      if (!running) {
        // PowerShell would wait for its input.
        const input = process.platform === 'win32' ? 'ignore' : 'pipe';
        const started = startProgram(program, args, {
          stdio: [input, 'ignore', 'ignore'],
          windowsHide: true,
        });
        running = started;
        void started.exited.then(() => {
          if (running === started) running = null;
        });
        started.process.stdin?.on('error', () => {}); // it has ended
      }
      const { exited } = running;
      return Promise.race([exited.then(() => false), pause(REFUSED_WITHIN_MS, true)]);
    },
  };
}
