import { mkdir, readFile, readlink, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import { type ChildProgram, isRunning, startProgram } from '../childProgram';
import { inSystemLanguage } from '../inSystemLanguage.mjs';
import type { WindowBounds } from '../store';
import { DevTools, type Session } from './devTools';

export interface BrowserStart {
  browser: string;
  /** A browser profile for Brivanta alone, separate from the sailor's own. */
  profileFolder: string;
  headless: boolean;
  /** The first page that the window shows. */
  address: string;
  bounds: WindowBounds;
}

export interface Browser {
  program: ChildProgram;
  devTools: DevTools;
  page: Session;
  /** The id of the page's target. The page's main frame has the same id. */
  pageId: string;
}

/**
 * Time for which a browser that ends at once is started again. The browser of a killed host takes a moment to end, and locks the
 * profile until then; one that is being updated can't start for some seconds.
 */
const RETRY_MS = 20_000;
const PAUSE_MS = 250;

/** A browser without a window after this time hangs. On a slow computer the first start takes some 20 s. */
const HANGS_AFTER_MS = 60_000;
const STOPPING_GRACE_MS = 2000;

/** Starts the browser and connects to its first page. Rejects when no window opens. */
export async function startBrowser(start: BrowserStart): Promise<Browser> {
  const startedMs = performance.now();
  for (;;) {
    await removeStaleLock(start.profileFolder);
    await disableAutofill(join(start.profileFolder, 'Default'));
    const program = startProgram(start.browser, browserArguments(start), {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    });
    const errorOutput = lastOutput(program.process.stderr);
    const [, , , output, input] = program.process.stdio;
    const devTools = new DevTools(output as Writable, input as Readable);
    const hangs = pause(HANGS_AFTER_MS, 'hangs' as const, { ref: false });
    const opened = await Promise.race([takeFirstPage(devTools), program.exited, hangs]);
    if (opened === 'hangs') {
      await program.stop(STOPPING_GRACE_MS);
      throw new Error(
        inSystemLanguage(
          `${start.browser} opens no window within a minute`,
          `${start.browser} n’ouvre pas de fenêtre en une minute`,
        ),
      );
    }
    if ('page' in opened) return { program, devTools, ...opened };
    const reason = opened.error?.message ?? (errorOutput() || `it ended with code ${opened.code}`);
    if (opened.error || performance.now() - startedMs >= RETRY_MS)
      throw new Error(
        inSystemLanguage(
          `${start.browser} opens no window: ${reason}`,
          `${start.browser} n’ouvre pas de fenêtre : ${reason}`,
        ),
      );
    await pause(PAUSE_MS);
  }
}

function browserArguments({ profileFolder, headless, address, bounds }: BrowserStart): string[] {
  const { x, y, width, height } = bounds;
  return [
    `--app=${address}`,
    `--user-data-dir=${profileFolder}`,
    '--remote-debugging-pipe',
    `--window-size=${width},${height}`,
    ...(x === undefined || y === undefined ? [] : [`--window-position=${x},${y}`]),
    '--class=Brivanta',
    '--no-first-run',
    '--no-default-browser-check',
    '--hide-crash-restore-bubble',
    '--disable-sync',
    `--accept-lang=${systemLanguages()}`, // Debian's Chromium contains only English, and would tell the page so
    '--password-store=basic', // no passwords are saved, so the system needn't ask to unlock its keyring
    // The anchor alarm and the weather watch must run behind other windows, and play sounds without a click before.
    '--disable-background-timer-throttling',
    '--disable-backgrounding-occluded-windows',
    '--disable-renderer-backgrounding',
    '--autoplay-policy=no-user-gesture-required',
    ...(headless ? ['--headless', '--screen-info={1920x1080}'] : []),
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ];
}

/** The system's language for the page, with English as its second: "fr-FR,fr,en". */
function systemLanguages(): string {
  const { locale } = Intl.DateTimeFormat().resolvedOptions();
  return [...new Set([locale, locale.split('-')[0], 'en'])].join(',');
}

/**
 * Resolves with the first page. Attaches to all pages and workers that the browser opens, and lets them run, except for
 * further windows: they stay paused until `guardPages` handles them.
 */
async function takeFirstPage(devTools: DevTools): Promise<Pick<Browser, 'page' | 'pageId'>> {
  const letRun = (session: Session) => session.send('Runtime.runIfWaitingForDebugger').catch(() => {}); // closed meanwhile
  const first = new Promise<Pick<Browser, 'page' | 'pageId'>>((resolve) => {
    let pageId: string | undefined;
    devTools.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const session = devTools.session(sessionId);
      if (isWindow(targetInfo)) {
        if (pageId) return;
        pageId = targetInfo.targetId;
        resolve({ page: session, pageId });
      }
      letRun(session);
    });
  });
  // A crashed page takes its service worker along. The next one is paused too, and the page can't load until it runs.
  devTools.on('Inspector.targetReloadedAfterCrash', (_, session) => letRun(session));
  const attached = devTools.browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
  });
  attached.catch(() => {}); // fails when the browser has ended, which `startBrowser` sees by its exit
  return first;
}

/** Whether a target is a window of a page. The developer tools are of type "page" too. */
export function isWindow({ type, url }: { type: string; url: string }): boolean {
  return type === 'page' && !url.startsWith('devtools:');
}

/** Removes the profile's lock if its browser no longer runs, as after a power cut: a new one could refuse to start. */
async function removeStaleLock(profileFolder: string): Promise<void> {
  const owner = await readlink(join(profileFolder, 'SingletonLock')).catch(() => null);
  const pid = Number(owner?.slice(owner.lastIndexOf('-') + 1));
  if (!pid || isRunning(pid)) return;
  for (const name of ['SingletonLock', 'SingletonSocket', 'SingletonCookie']) {
    await rm(join(profileFolder, name), { force: true });
  }
}

/**
 * Turns autofill off and deletes its data: it stores unencrypted what is typed into any field, even a camera's address with its
 * password.
 */
async function disableAutofill(folder: string): Promise<void> {
  for (const name of ['Web Data', 'Web Data-journal']) {
    await rm(join(folder, name), { force: true }).catch(() => {}); // locked by a browser that is still ending
  }
  const file = join(folder, 'Preferences');
  const preferences = await readFile(file, 'utf8')
    .then(JSON.parse)
    .catch(() => ({})); // the first start
  if (preferences.autofill?.profile_enabled === false) return;
  const autofill = { ...preferences.autofill, profile_enabled: false };
  await mkdir(folder, { recursive: true });
  await writeFile(file, JSON.stringify({ ...preferences, autofill, credentials_enable_service: false }));
}

/** Returns a function that gives the end of the browser's error output, which says why it didn't start. */
function lastOutput(output: Readable | null): () => string {
  let text = '';
  output?.setEncoding('utf8').on('data', (chunk: string) => {
    text = (text + chunk).slice(-1000);
  });
  return () => text.trim();
}
