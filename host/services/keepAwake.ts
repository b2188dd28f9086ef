import { setTimeout as pause } from 'node:timers/promises';
import { type ChildProgram, startProgram } from '../childProgram';
import { type BridgeOf, bridgeMethod, type LocalService } from '../localService';

/** Keeps the computer awake while a watch is on. The browser's own wake lock ends when its window is minimised or covered. */
export const service = () => {
  const inhibitor = sleepInhibitor();
  return {
    lifecycle: {
      start() {},
      stop() {
        void inhibitor.preventSleep(false);
      },
    },
    bridge: {
      /** Prevents sleep, or allows it again. Returns whether the computer now stays awake. */
      keepAwake: bridgeMethod('power:keepAwake', (isWanted: boolean) => inhibitor.preventSleep(isWanted)),
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}

/** The flags ES_CONTINUOUS and ES_SYSTEM_REQUIRED: Windows stays awake until the thread that has set them ends. */
const WINDOWS_STATE = 0x80000001;
/** Stops at the first error: a company's policy can forbid PowerShell such calls, and without them the script has no effect. */
const WINDOWS_SCRIPT = `$ErrorActionPreference = 'Stop'
$power = Add-Type -PassThru -Namespace Brivanta -Name Power -MemberDefinition '[DllImport("kernel32.dll")] public static extern uint SetThreadExecutionState(uint state);'
if ($power::SetThreadExecutionState(${WINDOWS_STATE}) -eq 0) { exit 1 }
while ($true) { Start-Sleep -Seconds 3600 }`;

/** Programs that prevent sleep while they run. `cat` ends with its input, and so also when the host is killed. */
const INHIBITORS: Partial<Record<NodeJS.Platform, readonly [program: string, ...args: string[]]>> = {
  linux: ['systemd-inhibit', '--what=idle:sleep', '--who=Brivanta', '--why=A watch is on', 'cat'],
  darwin: ['caffeinate', '-i', 'cat'],
  win32: ['powershell', '-NoProfile', '-NonInteractive', '-Command', WINDOWS_SCRIPT],
};

/**
 * If the program still runs after this time, it is assumed to work. PowerShell takes longer to fail, because it compiles its
 * call first.
 */
const FAILS_WITHIN_MS = process.platform === 'win32' ? 15_000 : 2000;
const GRACE_MS = 1000;

/** Prevents the computer's sleep by running one of the programs above, and allows it again by ending the program. */
export function sleepInhibitor(programs = INHIBITORS) {
  let running: ChildProgram | null = null;
  return {
    /** Returns whether sleep is now prevented. */
    async preventSleep(isWanted: boolean): Promise<boolean> {
      if (!isWanted) {
        const ending = running;
        running = null; // a call that comes before its end starts a new program
        ending?.process.stdin?.end();
        await ending?.stop(GRACE_MS);
        return false;
      }
      const [program, ...args] = programs[process.platform] ?? [];
      if (!program) return false;
      if (!running) {
        // PowerShell would wait for the end of its input.
        const input = process.platform === 'win32' ? 'ignore' : 'pipe';
        const started = startProgram(program, args, {
          stdio: [input, 'ignore', 'ignore'],
          windowsHide: true,
        });
        running = started;
        void started.exited.then(() => {
          if (running === started) running = null;
        });
        started.process.stdin?.on('error', () => {}); // the program has ended
      }
      const { exited } = running;
      return Promise.race([exited.then(() => false), pause(FAILS_WITHIN_MS, true)]);
    },
  };
}
