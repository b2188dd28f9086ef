import { join } from 'node:path';
import { userDataFolder } from './userDataFolder.mjs';

/** The host's start-up settings, from its arguments and environment variables. */
export interface Environment {
  /** Development: the page is served from its sources and reloads on change. */
  isDev: boolean;
  /** Run the browser without a visible window. */
  headless: boolean;
  /** Holds settings, downloads, caches and the window's browser profile. */
  userDataFolder: string;
  /** The folder of the program itself, with `dist`, `config` and `resources`. */
  applicationFolder: string;
  /** Folder with the page's static files. Data of your own can be added there, see `data/README.md`. */
  pageFolder: string;
  /** A file whose service addresses override the shipped ones. */
  servicesFile: string | null;
  /** Version of the installed program, from its launcher; this program may be an update of it. Null without a launcher. */
  installedVersion: string | null;
  /**
   * When the previous host process crashed while a watch, such as the anchor alarm, was on. Epoch milliseconds; null if it
   * didn't crash.
   */
  diedAt: number | null;
  /** The page's port. It is part of the page's origin: with another port the browser wouldn't find the saved data. */
  pagePort: number;
  /** The only origin that may read from the local services. */
  pageOrigin: string;
  /** The port for a local service: its usual one, or 0 for any free one when BRIVANTA_PORT sets another page port. */
  portFor(usual: number): number;
}

const PAGE_PORT = 8046;

export function readEnvironment(env = process.env, args = process.argv): Environment {
  const port = env.BRIVANTA_PORT ? Number(env.BRIVANTA_PORT) : PAGE_PORT;
  if (!Number.isInteger(port) || port < 1 || port > 65535) {
    throw new Error(`BRIVANTA_PORT isn't a port: ${env.BRIVANTA_PORT}`);
  }
  const isDev = args.includes('--dev');
  const applicationFolder = join(import.meta.dirname, '../..'); // the host is built to dist/host
  return {
    isDev,
    headless: env.BRIVANTA_HEADLESS === '1',
    userDataFolder: userDataFolder(env),
    applicationFolder,
    pageFolder: join(applicationFolder, isDev ? 'ui/page/public' : 'dist/page'),
    servicesFile: env.BRIVANTA_SERVICES || null,
    installedVersion: env.BRIVANTA_INSTALLED_VERSION || null,
    diedAt: Number(env.BRIVANTA_DIED_AT) || null,
    pagePort: port,
    pageOrigin: `http://brivanta.localhost:${port}`,
    portFor: (usual) => (env.BRIVANTA_PORT ? 0 : usual),
  };
}
