import { basename, dirname } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { messageOf } from '../../common/messageOf';
import type { WindowBounds } from '../store';
import {
  type BridgeRequest,
  bridgeScript,
  DOWNLOAD_ENDED,
  type DownloadEnd,
  HOST_BINDING,
  HOST_EVENT,
  type HostMessage,
  type Members,
  WINDOW_MOVED,
} from './bridgeScript';
import { type Browser, type BrowserStart, startBrowser } from './browserProgram';
import type { Session } from './devTools';
import { endWhenHung, type HangOptions } from './endWhenHung';
import { openExternal } from './openExternal';
import { guardPages, isManual, type PageRules } from './pageGuard';
import { pickFiles, pickFolder } from './pickFiles';
import { placeInView } from './windowPlace';

export interface WindowOptions extends Omit<BrowserStart, 'address'>, PageRules, HangOptions {
  bridge: Members;
  handleRequest(channel: string, args: unknown[]): unknown;
  boundsChanged(bounds: WindowBounds): void;
  /** Called when the page has crashed. The page is reloaded when the promise resolves. */
  crashed(): Promise<void>;
}

export type EditCommand = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll';
export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';
export type WindowEnd = 'closed by program' | 'closed by user' | 'crashed';

export interface AppWindow {
  /** Sends the page an event. It is lost when the page isn't listening. */
  send(event: string, payload: unknown): void;
  /** Brings the window to the front, also when it is minimised. */
  show(): Promise<void>;
  edit(command: EditCommand): Promise<void>;
  /** Presses one of the browser's own shortcuts: the key with Ctrl, or with Command on a Mac. */
  press(key: BrowserKey): Promise<void>;
  toggleDeveloperTools(): Promise<void>;
  reload(ignoreCache: boolean): Promise<void>;
  /** Puts the window into this state, or back to normal if it already is in this state. */
  toggleState(state: WindowState): Promise<void>;
  prefersDark(): Promise<boolean>;
  /** Lets the sailor choose a folder. Null when they cancel, or when the folder holds no files. */
  pickFolder(): Promise<string | null>;
  /** Lets the sailor choose files; none when they cancel. `accept` is as in a file input. */
  pickFiles(accept: string): Promise<string[]>;
  /** The page's print view as a PDF. */
  printToPdf(): Promise<Buffer>;
  /** Set when the browser profile, with all that the page saves in it, is deleted at the end. */
  hasTemporaryProfile?: true;
  /** Resolves when all of the browser's processes have ended. */
  close(): Promise<void>;
  /** Resolves when the window has closed. */
  closed: Promise<WindowEnd>;
}

const BROWSER_KEYS = {
  zoomIn: { key: '+', code: 'Equal', keyCode: 187, macKeyCode: 24 },
  zoomOut: { key: '-', code: 'Minus', keyCode: 189, macKeyCode: 27 },
  resetZoom: { key: '0', code: 'Digit0', keyCode: 48, macKeyCode: 29 },
};
export type BrowserKey = keyof typeof BROWSER_KEYS;

/** The bits of the DevTools protocol for modifier keys. */
const CTRL = 2;
const META = 4;

const PERMISSIONS = ['notifications', 'geolocation', 'persistent-storage'];
const CLOSING_GRACE_MS = 5000;

/** Opens the program's window in the sailor's own browser. Rejects when that fails. */
export async function openAppWindow(options: WindowOptions): Promise<AppWindow> {
  const browser = await startBrowser({ ...options, address: `${options.origin}/boot` });
  try {
    return await setUpWindow(browser, options);
  } catch (error) {
    await browser.program.stop(CLOSING_GRACE_MS);
    throw error;
  }
}

/** Makes a new browser window the program's window: sets its position, permissions and bridge, then loads the page. */
async function setUpWindow(browser: Browser, options: WindowOptions): Promise<AppWindow> {
  const { devTools, page, pageId, program } = browser;
  const { windowId } = await devTools.browser.send('Browser.getWindowForTarget', { targetId: pageId });
  await moveIntoView(browser, windowId, options.bounds);
  grantPermissions(browser, options.origin);
  await guardPages(browser, options);
  const checkBounds = watchBounds(browser, windowId, options.boundsChanged);
  await installBridge(browser, {
    ...options,
    handleRequest: (channel, args) =>
      channel === WINDOW_MOVED ? checkBounds() : options.handleRequest(channel, args),
  });
  await reportDownloads(browser);
  await page.send('Page.navigate', { url: `${options.origin}/` });
  void clearHistory(page);
  reloadAfterCrash(browser, options.crashed);
  endWhenHung(browser, options);

  let isClosedByProgram = false;
  return {
    closed: whenClosed(browser, () => isClosedByProgram),
    send: (event, payload) => sendToPage(page, { event, payload }),
    ...windowStates(browser, windowId),
    async edit(command) {
      await page.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] });
    },
    press: (key) => pressBrowserKey(page, key),
    async toggleDeveloperTools() {
      const open = await devTools.browser.send('Target.getDevToolsTarget', { targetId: pageId });
      if (open.targetId) await devTools.browser.send('Target.closeTarget', { targetId: open.targetId });
      else await devTools.browser.send('Target.openDevTools', { targetId: pageId });
    },
    async reload(ignoreCache) {
      await page.send('Page.reload', { ignoreCache });
    },
    async prefersDark() {
      const expression = 'matchMedia("(prefers-color-scheme: dark)").matches';
      return (await page.send('Runtime.evaluate', { expression })).result.value === true;
    },
    async printToPdf() {
      const { data } = await page.send('Page.printToPDF', { preferCSSPageSize: true });
      return Buffer.from(data, 'base64');
    },
    pickFolder: () => pickFolder(page),
    pickFiles: (accept) => pickFiles(page, accept),
    async close() {
      isClosedByProgram = true;
      void checkBounds(); // saves the last bounds: the browser still responds to this before it closes
      devTools.browser.send('Browser.close').catch(() => {}); // already closed
      const timeout = setTimeout(() => void program.stop(CLOSING_GRACE_MS), CLOSING_GRACE_MS);
      await program.exited;
      clearTimeout(timeout);
    },
  };
}

function grantPermissions({ devTools }: Browser, origin: string): void {
  for (const name of PERMISSIONS) {
    const permission = { permission: { name }, setting: 'granted', origin } as const;
    devTools.browser.send('Browser.setPermission', permission).catch((error: Error) => {
      console.warn(`[main] The window will have to ask for ${name}: ${error.message}`);
    });
  }
}

function reloadAfterCrash({ devTools, page }: Browser, crashed: WindowOptions['crashed']): void {
  let hasCrashed = false;
  devTools.on('Inspector.targetReloadedAfterCrash', (_, session) => {
    if (session.id === page.id) hasCrashed = false;
  });
  devTools.on('Inspector.targetCrashed', async (_, session) => {
    if (session.id !== page.id) return; // a service worker
    console.error('[main] The page has crashed and is loaded again');
    hasCrashed = true;
    await crashed();
    if (hasCrashed) page.send('Page.reload').catch(() => {}); // fails when the window has closed meanwhile
  });
}

function whenClosed(
  { devTools, page, program }: Browser,
  isClosedByProgram: () => boolean,
): Promise<WindowEnd> {
  return new Promise((resolve) => {
    const end = (isRegular: boolean) =>
      resolve(isClosedByProgram() ? 'closed by program' : isRegular ? 'closed by user' : 'crashed');
    devTools.on('Target.detachedFromTarget', ({ sessionId }) => {
      if (sessionId === page.id) end(true);
    });
    void program.exited.then(({ code }) => end(code === 0));
  });
}

function windowStates(
  { devTools, page }: Browser,
  windowId: number,
): Pick<AppWindow, 'show' | 'toggleState'> {
  const setState = (windowState: WindowState) =>
    devTools.browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
  const currentState = async () =>
    (await devTools.browser.send('Browser.getWindowBounds', { windowId })).bounds.windowState;
  return {
    async show() {
      if ((await currentState()) === 'minimized') await setState('normal');
      await page.send('Page.bringToFront');
    },
    async toggleState(state) {
      const current = await currentState();
      // The browser refuses to go from one special state straight to another.
      if (current !== 'normal') await setState('normal');
      if (current !== state) await setState(state);
    },
  };
}

async function pressBrowserKey(page: Session, name: BrowserKey): Promise<void> {
  const { key, code, keyCode, macKeyCode } = BROWSER_KEYS[name];
  // The browser itself ignores a key without its native code, and on a Mac also without its text: only the page would get it.
  const native =
    process.platform === 'darwin'
      ? { modifiers: META, nativeVirtualKeyCode: macKeyCode, text: key }
      : { modifiers: CTRL, nativeVirtualKeyCode: keyCode };
  for (const type of ['rawKeyDown', 'keyUp'] as const) {
    await page.send('Input.dispatchKeyEvent', { type, key, code, windowsVirtualKeyCode: keyCode, ...native });
  }
}

/** Keeps "back" from leading to the empty first page. The browser refuses this until the next page has loaded. */
async function clearHistory(page: Session): Promise<void> {
  for (let tries = 0; tries < 100; tries++) {
    const isDone = await page.send('Page.resetNavigationHistory').then(
      () => true,
      () => false,
    );
    if (isDone) return;
    await pause(50);
  }
}

async function moveIntoView({ devTools, page }: Browser, windowId: number, saved: WindowBounds) {
  // Browsers from before 2025 don't list the screens. The window then opens wherever the browser puts it.
  const { screenInfos } = await page.send('Emulation.getScreenInfos').catch(() => ({ screenInfos: [] }));
  if (!screenInfos.length) return;
  const screens = screenInfos.map((screen) => ({
    left: screen.availLeft,
    top: screen.availTop,
    width: screen.availWidth,
    height: screen.availHeight,
    isPrimary: screen.isPrimary,
  }));
  screens.sort((a, b) => Number(b.isPrimary) - Number(a.isPrimary));
  const { x, y, width, height } = placeInView(saved, screens);
  const bounds = { left: x, top: y, width, height };
  await devTools.browser.send('Browser.setWindowBounds', { windowId, bounds });
}

/** Returns a function that calls `changed` if the window's bounds have changed since its last call. */
function watchBounds({ devTools }: Browser, windowId: number, changed: WindowOptions['boundsChanged']) {
  let lastBounds = '';
  const check = async () => {
    const response = await devTools.browser.send('Browser.getWindowBounds', { windowId }).catch(() => null);
    const { left: x, top: y, width, height, windowState } = response?.bounds ?? {};
    if (windowState !== 'normal' || width === undefined || height === undefined) return;
    const bounds = { x, y, width, height };
    const text = JSON.stringify(bounds);
    if (lastBounds && text !== lastBounds) changed(bounds);
    lastBounds = text;
  };
  void check();
  return check;
}

async function installBridge({ devTools, page }: Browser, { bridge, origin, handleRequest }: WindowOptions) {
  // The manual opens in this browser, because the system may have no other.
  const openAddress = async (url: string) => {
    if (isManual(url, origin)) await devTools.browser.send('Target.createTarget', { url, newWindow: true });
    else await openExternal(url);
  };
  devTools.on('Runtime.bindingCalled', async ({ name, payload, executionContextId }, session) => {
    if (name !== HOST_BINDING || session.id !== page.id) return;
    const { id, channel, args } = JSON.parse(payload) as BridgeRequest;
    try {
      const result =
        channel === 'window:open' ? await openAddress(String(args[0])) : await handleRequest(channel, args);
      sendToPage(page, { id, result }, executionContextId);
    } catch (error) {
      sendToPage(page, { id, error: messageOf(error) }, executionContextId);
    }
  });
  // The binding and the script only work once these two protocol domains are enabled.
  await page.send('Runtime.enable');
  await page.send('Page.enable');
  await page.send('Runtime.addBinding', { name: HOST_BINDING });
  await page.send('Page.addScriptToEvaluateOnNewDocument', { source: bridgeScript(bridge, origin) });
}

/** Tells the page where each of its downloads was saved, or that it failed: the browser's own message is outside the window. */
async function reportDownloads({ devTools, page }: Browser): Promise<void> {
  const addresses = new Map<string, string>();
  devTools.on('Browser.downloadWillBegin', ({ guid, url }) => addresses.set(guid, url));
  devTools.on('Browser.downloadProgress', ({ guid, state, filePath }) => {
    const address = addresses.get(guid);
    if (state === 'inProgress' || !address) return;
    addresses.delete(guid);
    const file = filePath ? { name: basename(filePath), folder: dirname(filePath) } : undefined;
    const payload: DownloadEnd = { address, isSaved: state === 'completed', file };
    sendToPage(page, { event: DOWNLOAD_ENDED, payload });
  });
  await devTools.browser.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
}

/**
 * Sends a message to the open page. A response carries the `contextId` of the page that sent the request, so that it can't
 * reach a page that was loaded later.
 */
function sendToPage(page: Session, message: HostMessage, contextId?: number): void {
  const detail = JSON.stringify(JSON.stringify(message));
  const expression = `dispatchEvent(new CustomEvent(${JSON.stringify(HOST_EVENT)}, { detail: ${detail} }))`;
  page.send('Runtime.evaluate', { expression, contextId }).catch(() => {});
}
