import { constants, existsSync } from 'node:fs';
import { access, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import * as v from 'valibot';
import type { Service, Services } from '../common/services';
import type { Environment } from './environment';
import { type AppWindow, openAppWindow, type WindowOptions } from './platform/appWindow';
import { findBrowser, macPrograms } from './platform/findBrowser.mjs';
import { type DesktopSettings, FIRST_BOUNDS, type WindowBounds } from './store';
import { tellLauncher } from './updates/tellLauncher';

export interface MainWindowOptions extends Pick<WindowOptions, 'bridge' | 'handleRequest' | 'crashed'> {
  environment: Environment;
  settings: DesktopSettings;
  services: Services;
}

/** Opens the program's window. Null when that fails; the page can then be opened in any browser. */
export async function createWindow(options: MainWindowOptions): Promise<AppWindow | null> {
  const { environment, settings, services, bridge, handleRequest, crashed } = options;
  const usualProfile = join(environment.userDataFolder, 'window');
  const browser = findBrowser(process.env, profileMakers(usualProfile, settings));
  const hasDisplay = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  try {
    if (!browser || !(environment.headless || hasDisplay)) {
      void tellLauncher('undecided'); // no version could open a window here, so the launcher needn't undo an update
      throw new Error(browser ? 'there is no display' : 'Chromium, Chrome or Edge is needed for it');
    }
    const temporaryProfile = await profileForReadOnlyDisk(environment.userDataFolder);
    if (process.platform === 'darwin' && !temporaryProfile) await settings.set(PROFILE_MAKER, browser);
    const window = await openAppWindow({
      browser,
      profileFolder: temporaryProfile ?? usualProfile,
      headless: environment.headless,
      bounds: savedBounds(settings),
      origin: environment.pageOrigin,
      bridge,
      handleRequest,
      crashed,
      referer: refererRule(services.osmTiles),
      boundsChanged: (bounds) => {
        settings.set('windowBounds', bounds).catch((error: Error) => {
          console.error(`[main] The window's place can't be saved: ${error.message}`);
        });
      },
    });
    if (!temporaryProfile) return window;
    return {
      ...window,
      hasTemporaryProfile: true,
      close: () => window.close().then(() => deleteProfile(temporaryProfile)),
    };
  } catch (error) {
    console.log(`No window: ${(error as Error).message}. Brivanta is at ${environment.pageOrigin}`);
    return null;
  }
}

/**
 * Makes a temporary browser profile if the data folder is read-only, else returns null. Linux makes a failing disk
 * read-only, and browsers don't start with a profile there. The host still reads the sailor's saved data for the page.
 */
async function profileForReadOnlyDisk(userDataFolder: string): Promise<string | null> {
  const isWritable = await access(userDataFolder, constants.W_OK).then(
    () => true,
    () => false,
  );
  return isWritable ? null : mkdtemp(join(tmpdir(), 'brivanta-window-'));
}

const deleteProfile = (folder: string) =>
  rm(folder, { recursive: true, force: true, maxRetries: 5 }).catch(() => {}); // the system deletes old temporary files

/** Settings key of the browser that made the profile. */
const PROFILE_MAKER = 'windowBrowser';

/**
 * Browsers that can read the profile; empty if every browser can. On a Mac each browser encrypts its data with its own key, so only
 * the browser that made the profile can read it.
 */
function profileMakers(profileFolder: string, settings: DesktopSettings): string[] {
  if (process.platform !== 'darwin' || !existsSync(profileFolder)) return [];
  const maker = settings.get(PROFILE_MAKER);
  // Earlier versions didn't save the maker, and preferred Chromium.
  return typeof maker === 'string' ? [maker] : macPrograms('Chromium');
}

const Pixels = v.pipe(v.number(), v.integer());
const Bounds = v.object({ x: v.optional(Pixels), y: v.optional(Pixels), width: Pixels, height: Pixels });

function savedBounds(settings: DesktopSettings): WindowBounds {
  const saved = v.safeParse(Bounds, settings.get('windowBounds'));
  return saved.success ? saved.output : FIRST_BOUNDS;
}

/** The Referer header that a tile service wants, for requests to its host and subdomains. */
function refererRule({ url, referer }: Service): WindowOptions['referer'] {
  const [, scheme, host] = /^(https?):\/\/([^/]+)/.exec(url) ?? [];
  if (!referer || !host) return undefined;
  return { patterns: [`${scheme}://${host}/*`, `${scheme}://*.${host}/*`], value: referer };
}
