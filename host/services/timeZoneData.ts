/*
 * Makes sure that a development run has its file of time zones, and tells the page how that goes.
 * Starting the service calls `ensureData`, which ends at once when there is no folder or the file
 * exists, and otherwise runs the commands one after another. Each outcome passes through
 * `setStatus`, which stores it and hands it to the subscribers. Stopping aborts the one signal
 * that all commands share.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { ServiceMessage } from '../../common/servicesRegistry';
import { startProgram } from '../childProgram';
import { bridgeEvent, type Host, type LocalService } from '../localService';
import type { ServiceStatus } from '../supervisor';

/** Builds the chart's time zones when they are missing in a development run. Installed programs come with them. */
export const service = ({ environment: { isDev, applicationFolder } }: Host) => {
  // Without a folder `ensureData` reports 'ready' at once, and neither looks at the disk nor runs
  // a command.
  const data = new TimeZoneDataManager(isDev ? applicationFolder : null);
  return {
    lifecycle: { start: () => void data.ensureData(), stop: () => data.stop() },
    bridge: {
      timeZoneData: {
        onStatusChanged: bridgeEvent<ServiceStatus>('tz-data:statusChanged', (emit) =>
          data.onStatusChange(emit),
        ),
      },
    },
  } satisfies LocalService;
};

const PACKAGE = 'geo-tz';
const TOOL = 'tools/timeZones.ts';

/** The commands that build the file of time zones from the package. They run in the project's folder. */
const COMMANDS: readonly [command: string, ...args: string[]][] = [
  ['npm', 'install', '--no-save', PACKAGE],
  [process.execPath, 'tools/run.mjs', TOOL],
];

/** Builds the file of time zones if it is missing, and reports whether that is in progress, done or failed. */
export class TimeZoneDataManager {
  private readonly folder: string | null;
  private readonly commands: typeof COMMANDS;
  /**
   * Nothing removes a callback, so each one is kept as long as the manager.
   */
  private readonly subscribers: ((status: ServiceStatus) => void)[] = [];
  private readonly stopped = new AbortController();
  private status: ServiceStatus = {
    state: 'idle',
    message: ['Time zone data idle', 'Fuseaux horaires en attente'],
  };

  /** `folder` is the project's; null in an installed program. */
  constructor(folder: string | null, commands = COMMANDS) {
    this.folder = folder;
    this.commands = commands;
  }

  /**
   * Returns a copy, so a caller that sets a field of it doesn't change the stored status.
   */
  getStatus = (): ServiceStatus => ({ ...this.status });

  /**
   * The callback hears only of later changes. The present status has to be read with `getStatus`.
   */
  onStatusChange(callback: (status: ServiceStatus) => void): void {
    this.subscribers.push(callback);
  }

  /**
   * Replaces the stored object instead of changing it. The subscribers run before this returns, in
   * the order in which they were added.
   */
  private setStatus(state: 'fetching' | 'ready' | 'error', message: ServiceMessage): void {
    this.status = { state, message };
    for (const subscriber of this.subscribers) subscriber(this.status);
  }

  stop(): void {
    this.stopped.abort();
  }

  async ensureData(): Promise<void> {
    const { folder } = this;
    if (!folder)
      return this.setStatus('ready', [
        'Time zone data bundled with app',
        'Fuseaux horaires fournis avec le programme',
      ]);
    const file = join(folder, 'ui/page/public/timezones/timezones.json');
    if (existsSync(file))
      return this.setStatus('ready', ['Time zone data present', 'Fuseaux horaires présents']);
    this.setStatus('fetching', [
      `Making the time zones with ${TOOL} from the package ${PACKAGE}...`,
      `Calcul des fuseaux horaires avec ${TOOL} à partir du paquet ${PACKAGE}...`,
    ]);
    // The order matters: the package has to be installed before the tool can read it. The first
    // command that fails ends the loop, and the file isn't looked for again.
    for (const [command, ...args] of this.commands) {
      // The output of the commands is discarded, so the message of a failure can only name the
      // command and its error or exit code.
      const options = { cwd: folder, stdio: 'ignore', signal: this.stopped.signal } as const;
      const { code, error } = await startProgram(command, args, options).exited;
      if (code === 0) continue;
      const line = [command, ...args].join(' ');
      // For example, an npm that exits with 1 gives "npm install --no-save geo-tz failed: exit
      // code 1". This is one string for both languages.
      return this.setStatus('error', `${line} failed: ${error?.message ?? `exit code ${code}`}`);
    }
    // Exit codes of 0 don't prove that the file was written, so its presence decides.
    if (existsSync(file))
      this.setStatus('ready', [`Time zone data made with ${TOOL}`, `Fuseaux horaires calculés avec ${TOOL}`]);
    else this.setStatus('error', [`${TOOL} wrote no time zones`, `${TOOL} n’a écrit aucun fuseau horaire`]);
  }
}
