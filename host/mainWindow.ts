import { createHash } from 'node:crypto';
import { constants, existsSync } from 'node:fs';
import { access, mkdtemp, rm } from 'node:fs/promises';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import * as v from 'valibot';
import type { Service, Services } from '../common/services';
import type { Environment } from './environment';
import { inSystemLanguage } from './inSystemLanguage.mjs';
import { type AppWindow, openAppWindow, type WindowOptions } from './platform/appWindow';
import { findBrowsers, isSnap, macPrograms, programOf } from './platform/findBrowser.mjs';
import { type DesktopSettings, FIRST_BOUNDS, type WindowBounds } from './store';
import { tellLauncher } from './updates/tellLauncher';

type PageCallbacks = 'bridge' | 'handleRequest' | 'crashed' | 'isWatching' | 'hung';

export interface MainWindowOptions extends Pick<WindowOptions, PageCallbacks> {
  environment: Environment;
  settings: DesktopSettings;
  services: Services;
}

/** Opens the program's window. Null when that fails; the page can then be opened in any browser. */
export async function createWindow(options: MainWindowOptions): Promise<AppWindow | null> {
  const { environment, settings, services, ...callbacks } = options;
  const usualProfile = join(environment.userDataFolder, 'window');
  const browsers = findBrowsers(process.env, lastBrowsers(settings, usualProfile));
  const maker = String(settings.get(PROFILE_MAKER) ?? browsers[0]);
  const hasDisplay = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  try {
    if (!browsers.length || !(environment.headless || hasDisplay)) {
      void tellLauncher('undecided'); // no version could open a window here, so the launcher needn't undo an update
      throw new Error(
        browsers.length
          ? inSystemLanguage('there is no display', 'il n’y a pas d’écran')
          : inSystemLanguage('Chromium, Chrome or Edge is needed for it', 'il faut Chromium, Chrome ou Edge'),
      );
    }
    const temporaryProfile = await profileForReadOnlyDisk(environment.userDataFolder);
    const open = (browser: string) =>
      openAppWindow({
        browser,
        profileFolder: temporaryProfile ?? profileOf(browser, maker, usualProfile),
        headless: environment.headless,
        bounds: savedBounds(settings),
        origin: environment.pageOrigin,
        ...callbacks,
        referer: refererRule(services.osmTiles),
        boundsChanged: (bounds) => {
          settings.set('windowBounds', bounds).catch((error: Error) => {
            console.error(`[main] The window's place can't be saved: ${error.message}`);
          });
        },
      });
    const { window, browser } = await openWithFirst(browsers, open);
    if (!temporaryProfile) {
      for (const [key, value] of [
        [PROFILE_MAKER, maker],
        [LAST_BROWSER, browser],
      ] as const)
        if (settings.get(key) !== value) await settings.set(key, value).catch(() => {}); // the disk may be full
      return window;
    }
    return {
      ...window,
      hasTemporaryProfile: true,
      close: () => window.close().then(() => deleteProfile(temporaryProfile)),
    };
  } catch (error) {
    const { message } = error as Error;
    console.log(
      inSystemLanguage(
        `No window: ${message}. Open ${environment.pageOrigin} in any browser of this computer.`,
        `Pas de fenêtre : ${message}. Ouvrez ${environment.pageOrigin} dans un navigateur de cet ordinateur.`,
      ),
    );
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

/** Opens the window with the first browser that can. Rejects with the last one's reason. */
async function openWithFirst(browsers: readonly string[], open: (browser: string) => Promise<AppWindow>) {
  const [browser = '', ...others] = browsers;
  try {
    return { browser, window: await open(browser) };
  } catch (error) {
    if (!others.length) throw error;
    const { message } = error as Error;
    console.error(`[main] ${message}. ${inSystemLanguage(`Trying ${others[0]}`, `Essai avec ${others[0]}`)}`);
    return openWithFirst(others, open);
  }
}

/** Settings keys: the browser that made the usual profile, and the one that last opened the window. */
const PROFILE_MAKER = 'windowBrowser';
const LAST_BROWSER = 'lastWindowBrowser';

/** The browsers to try first, because they have the newest profile. Empty at the first start. */
function lastBrowsers(settings: DesktopSettings, usualProfile: string): string[] {
  const browsers = [settings.get(LAST_BROWSER), settings.get(PROFILE_MAKER)].filter(
    (browser) => typeof browser === 'string',
  );
  // Earlier versions didn't save the browser. On a Mac they preferred Chromium.
  const isUnknown = !browsers.length && process.platform === 'darwin' && existsSync(usualProfile);
  return isUnknown ? macPrograms('Chromium') : browsers;
}

/**
 * The folder of a browser's profile. Each browser gets its own: another one could damage it, and on a Mac can't even read it. The
 * page finds the sailor's data in the host's copy.
 */
function profileOf(browser: string, maker: string, usualProfile: string): string {
  const id = createHash('sha256').update(browser).update(usualProfile).digest('hex').slice(0, 8);
  if (isSnap(browser)) return join(homedir(), 'snap/chromium/common', `brivanta-${id}`);
  return programOf(browser) === programOf(maker) ? usualProfile : `${usualProfile}-${id}`;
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
