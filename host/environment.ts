import { join } from 'node:path';
import { userDataFolder } from './userDataFolder.mjs';

/** How and where this host runs, from its arguments and environment variables. */
export interface Environment {
  /** Development: the page is served from its sources and reloads on change. */
  isDev: boolean;
  /** Draw the window without a screen. */
  headless: boolean;
  /** Settings, downloads, caches and the window's own profile. */
  userDataFolder: string;
  applicationFolder: string;
  /** What the program brings along for the page to read. An installation adds its own data there. */
  pageFolder: string;
  /** A file whose service addresses win over the shipped ones. */
  servicesFile: string | null;
  /** Of the program that was installed, when its launcher has started this one, which may be an update of it. */
  installedVersion: string | null;
  /** When the program died that this one takes over from, in epoch milliseconds: it kept a watch. */
  diedAt: number | null;
  /** The page's port. All that the user keeps in the page is bound to it. */
  pagePort: number;
  /** The only page that may read what the local services serve. */
  pageOrigin: string;
  /** The port for a local service: its usual one, or 0 for any free one beside another Brivanta (BRIVANTA_PORT). */
  portFor(usual: number): number;
}

const PAGE_PORT = 8046;

export function readEnvironment(env = process.env, args = process.argv): Environment {
  const port = env.BRIVANTA_PORT ? Number(env.BRIVANTA_PORT) : PAGE_PORT;
  if (!Number.isInteger(port) || port < 1 || port > 65535) {
    throw new Error(`BRIVANTA_PORT is no port: ${env.BRIVANTA_PORT}`);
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
