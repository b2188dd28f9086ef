import { readlink, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import { type ChildProgram, startProgram } from '../childProgram';
import type { WindowBounds } from '../store';
import { DevTools, type Session } from './devTools';

export interface BrowserStart {
  browser: string;
  /** The browser's own folder, apart from the sailor's browsing. */
  profileFolder: string;
  headless: boolean;
  /** The first thing that the window shows. */
  address: string;
  bounds: WindowBounds;
}

export interface Browser {
  program: ChildProgram;
  devTools: DevTools;
  page: Session;
  /** Names the page's target and its main frame. */
  pageId: string;
}

/** A browser that a killed host has left ends by itself, but holds the profile until then. */
const TRIES = 20;
const PAUSE_MS = 250;

/** Opens the window and takes hold of its page. Rejects when no browser shows one. */
export async function startBrowser(start: BrowserStart): Promise<Browser> {
  for (let tries = 1; ; tries++) {
    await forgetDeadBrowser(start.profileFolder);
    const program = startProgram(start.browser, browserArguments(start), {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    });
    const complaint = lastLines(program.process.stderr);
    const [, , , output, input] = program.process.stdio;
    const devTools = new DevTools(output as Writable, input as Readable);
    const opened = await Promise.race([takeFirstPage(devTools), program.exited]);
    if ('page' in opened) return { program, devTools, ...opened };
    const reason = opened.error?.message ?? (complaint() || `it ended with code ${opened.code}`);
    if (opened.error || tries === TRIES) throw new Error(`${start.browser} opens no window: ${reason}`);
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
    '--password-store=basic', // the window keeps no passwords, so the system's keyring needn't be unlocked for it
    // Anchor alarm and weather watch go on behind other windows, and an alarm sounds without a click before it.
    '--disable-background-timer-throttling',
    '--disable-backgrounding-occluded-windows',
    '--disable-renderer-backgrounding',
    '--autoplay-policy=no-user-gesture-required',
    ...(headless ? ['--headless', '--screen-info={1920x1080}'] : []),
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ];
}

/** Attaches to everything that the browser opens. All of it may run, but for further windows: those wait. */
async function takeFirstPage(devTools: DevTools): Promise<Pick<Browser, 'page' | 'pageId'>> {
  const first = new Promise<Pick<Browser, 'page' | 'pageId'>>((resolve) => {
    let pageId: string | undefined;
    devTools.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const session = devTools.session(sessionId);
      if (isWindow(targetInfo)) {
        if (pageId) return;
        pageId = targetInfo.targetId;
        resolve({ page: session, pageId });
      }
      session.send('Runtime.runIfWaitingForDebugger').catch(() => {}); // it has gone by itself
    });
  });
  const attached = devTools.browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
  });
  attached.catch(() => {}); // the browser has ended, which its exit tells
  return first;
}

/** Developer tools are no window of the page's. */
export function isWindow({ type, url }: { type: string; url: string }): boolean {
  return type === 'page' && !url.startsWith('devtools:');
}

/** After a crash of the whole computer the profile still names its last owner; a browser may then refuse to open it. */
async function forgetDeadBrowser(profileFolder: string): Promise<void> {
  const owner = await readlink(join(profileFolder, 'SingletonLock')).catch(() => null);
  const pid = Number(owner?.slice(owner.lastIndexOf('-') + 1));
  if (!pid || isAlive(pid)) return;
  for (const name of ['SingletonLock', 'SingletonSocket', 'SingletonCookie']) {
    await rm(join(profileFolder, name), { force: true });
  }
}

function isAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

/** What the browser said last, for the case that it doesn't open. */
function lastLines(output: Readable | null): () => string {
  let text = '';
  output?.setEncoding('utf8').on('data', (chunk: string) => {
    text = (text + chunk).slice(-1000);
  });
  return () => text.trim();
}
