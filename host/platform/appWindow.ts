import { sep } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { messageOf } from '../../common/messageOf';
import type { WindowBounds } from '../store';
import {
  bridgeScript,
  DOWNLOAD_ENDED,
  type DownloadEnd,
  HOST_BINDING,
  HOST_EVENT,
  type HostMessage,
  type Members,
  type Question,
  WINDOW_MOVED,
} from './bridgeScript';
import { type Browser, type BrowserStart, isWindow, startBrowser } from './browserProgram';
import type { Session } from './devTools';
import { openExternal } from './openExternal';
import { placeInView } from './windowPlace';

export interface WindowOptions extends Omit<BrowserStart, 'address'> {
  /** Where the program's own pages come from. The window shows no others, and no others get the bridge. */
  origin: string;
  bridge: Members;
  answer(channel: string, args: unknown[]): unknown;
  boundsChanged(bounds: WindowBounds): void;
  /** The page has died. It is loaded again when this resolves. */
  crashed(): Promise<void>;
  /** Addresses to which the window's requests carry this header. */
  referer?: { patterns: string[]; value: string };
}

export type EditCommand = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll';
export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

export interface AppWindow {
  /** Sends the page an event. It is lost when no page is listening. */
  send(event: string, payload: unknown): void;
  show(): Promise<void>;
  edit(command: EditCommand): Promise<void>;
  /** Presses one of the browser's own shortcuts: the key with Ctrl, or with Command on a Mac. */
  press(key: BrowserKey): Promise<void>;
  toggleDeveloperTools(): Promise<void>;
  reload(ignoreCache: boolean): Promise<void>;
  /** Puts the window into this state, or back to normal when it is in it. */
  toggleState(state: WindowState): Promise<void>;
  prefersDark(): Promise<boolean>;
  /** The folder that the sailor chooses; null when they cancel, or when the folder holds no files. */
  pickFolder(): Promise<string | null>;
  /** The files that the sailor chooses; none when they cancel. `accept` is as in a file input. */
  pickFiles(accept: string): Promise<string[]>;
  /** What the page shows on paper, as a PDF. */
  printToPdf(): Promise<Buffer>;
  /** Its profile ends with it. */
  isPassing?: true;
  /** Completes when nothing of the browser is left. */
  close(): Promise<void>;
  /** Resolves when the window has closed. */
  closed: Promise<WindowEnd>;
}

/** By this program, by the sailor's own hand, or by the death of the browser. */
export type WindowEnd = 'by program' | 'by hand' | 'by death';

const BROWSER_KEYS = {
  zoomIn: { key: '+', code: 'Equal', keyCode: 187, macKeyCode: 24 },
  zoomOut: { key: '-', code: 'Minus', keyCode: 189, macKeyCode: 27 },
  resetZoom: { key: '0', code: 'Digit0', keyCode: 48, macKeyCode: 29 },
};
export type BrowserKey = keyof typeof BROWSER_KEYS;

const CTRL = 2;
const META = 4;

const GRANTED = ['notifications', 'geolocation', 'persistent-storage'];
const CLOSING_GRACE_MS = 5000;
/** How long a window that the page has opened may stay open when it loads nothing. A busy computer is slow to ask. */
const STRAY_MS = 5000;

export async function openAppWindow(options: WindowOptions): Promise<AppWindow> {
  const browser = await startBrowser({ ...options, address: `${options.origin}/boot` });
  try {
    return await furnish(browser, options);
  } catch (error) {
    await browser.program.stop(CLOSING_GRACE_MS);
    throw error;
  }
}

/** Turns a new browser window into the program's: its place, its permissions, the bridge, and then the page. */
async function furnish(browser: Browser, options: WindowOptions): Promise<AppWindow> {
  const { devTools, page, pageId, program } = browser;
  const { windowId } = await devTools.browser.send('Browser.getWindowForTarget', { targetId: pageId });
  await moveIntoView(browser, windowId, options.bounds);
  for (const name of GRANTED) {
    const permission = { permission: { name }, setting: 'granted', origin: options.origin } as const;
    devTools.browser.send('Browser.setPermission', permission).catch((error: Error) => {
      console.warn(`[main] The window will have to ask for ${name}: ${error.message}`);
    });
  }
  await guard(browser, options);
  const lookAtBounds = watchBounds(browser, windowId, options.boundsChanged);
  await installBridge(browser, {
    ...options,
    answer: (channel, args) => (channel === WINDOW_MOVED ? lookAtBounds() : options.answer(channel, args)),
  });
  await tellDownloads(browser);
  await page.send('Page.navigate', { url: `${options.origin}/` });
  void forgetWayBack(page);
  let hasCrashed = false;
  devTools.on('Inspector.targetReloadedAfterCrash', () => {
    hasCrashed = false;
  });
  devTools.on('Inspector.targetCrashed', async (_, session) => {
    if (session.id !== page.id) return; // a service worker that was replaced by a newer one
    console.error('[main] The page has crashed and is loaded again');
    hasCrashed = true;
    await options.crashed();
    if (hasCrashed) page.send('Page.reload').catch(() => {}); // fails when the page has gone meanwhile
  });

  let isClosedByProgram = false;
  const closed = new Promise<WindowEnd>((resolve) => {
    const end = (isAlive: boolean) =>
      resolve(isClosedByProgram ? 'by program' : isAlive ? 'by hand' : 'by death');
    devTools.on('Target.detachedFromTarget', ({ sessionId }) => sessionId === page.id && end(true));
    void program.exited.then(({ code }) => end(code === 0));
  });

  const setState = (windowState: WindowState) =>
    devTools.browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
  const state = async () =>
    (await devTools.browser.send('Browser.getWindowBounds', { windowId })).bounds.windowState;

  return {
    closed,
    send: (event, payload) => tell(page, { event, payload }),
    async show() {
      if ((await state()) === 'minimized') await setState('normal');
      await page.send('Page.bringToFront');
    },
    async edit(command) {
      await page.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] });
    },
    async press(name) {
      const { key, code, keyCode, macKeyCode } = BROWSER_KEYS[name];
      // Without the native code, and on a Mac the text, only the page gets the key, not the browser.
      const native =
        process.platform === 'darwin'
          ? { modifiers: META, nativeVirtualKeyCode: macKeyCode, text: key }
          : { modifiers: CTRL, nativeVirtualKeyCode: keyCode };
      for (const type of ['rawKeyDown', 'keyUp'] as const) {
        await page.send('Input.dispatchKeyEvent', {
          type,
          key,
          code,
          windowsVirtualKeyCode: keyCode,
          ...native,
        });
      }
    },
    async toggleDeveloperTools() {
      const open = await devTools.browser.send('Target.getDevToolsTarget', { targetId: pageId });
      if (open.targetId) await devTools.browser.send('Target.closeTarget', { targetId: open.targetId });
      else await devTools.browser.send('Target.openDevTools', { targetId: pageId });
    },
    async reload(ignoreCache) {
      await page.send('Page.reload', { ignoreCache });
    },
    async toggleState(wanted) {
      const is = await state();
      // The browser refuses to go from one special state straight to another.
      if (is !== 'normal') await setState('normal');
      if (is !== wanted) await setState(wanted);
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
      void lookAtBounds(); // answered before the window closes
      devTools.browser.send('Browser.close').catch(() => {}); // already gone
      const patience = setTimeout(() => void program.stop(CLOSING_GRACE_MS), CLOSING_GRACE_MS);
      await program.exited;
      clearTimeout(patience);
    },
  };
}

/** The page can list a chosen folder's files, but not their paths; `pickFolder` asks the browser for those. */
const CHOOSE_FOLDER = `new Promise((resolve) => {
  const input = Object.assign(document.createElement('input'), { type: 'file', webkitdirectory: true });
  input.onchange = () => resolve(input.files[0]);
  input.oncancel = () => resolve(undefined);
  input.click();
})`;

async function pickFolder(page: Session): Promise<string | null> {
  const { result } = await page.send('Runtime.evaluate', {
    expression: CHOOSE_FOLDER,
    userGesture: true,
    awaitPromise: true,
  });
  const { objectId } = result;
  if (!objectId) return null;
  const { path } = await page.send('DOM.getFileInfo', { objectId });
  const below = await page.send('Runtime.callFunctionOn', {
    objectId,
    functionDeclaration: 'function () { return this.webkitRelativePath; }',
    returnByValue: true,
  });
  // The relative path begins with the name of the chosen folder.
  const inside = String(below.result.value).split('/').slice(1);
  return path.split(/[\\/]/).slice(0, -inside.length).join(sep) || sep;
}

const chooseFiles = (accept: string) => `new Promise((resolve) => {
  const input = Object.assign(document.createElement('input'), { type: 'file', multiple: true });
  input.accept = ${JSON.stringify(accept)};
  input.onchange = () => resolve([...input.files]);
  input.oncancel = () => resolve([]);
  input.click();
})`;

async function pickFiles(page: Session, accept: string): Promise<string[]> {
  const { result } = await page.send('Runtime.evaluate', {
    expression: chooseFiles(accept),
    userGesture: true,
    awaitPromise: true,
  });
  const { objectId } = result;
  if (!objectId) return [];
  const members = await page.send('Runtime.getProperties', { objectId, ownProperties: true });
  const files = members.result.flatMap(
    ({ value }) => (value?.className === 'File' ? value.objectId : []) ?? [],
  );
  return Promise.all(
    files.map(async (file) => (await page.send('DOM.getFileInfo', { objectId: file })).path),
  );
}

/** Keeps "back" from leading to the empty first page. The browser refuses this until the next page has loaded. */
async function forgetWayBack(page: Session): Promise<void> {
  for (let tries = 0; tries < 100; tries++) {
    const done = await page.send('Page.resetNavigationHistory').then(
      () => true,
      () => false,
    );
    if (done) return;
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
    first: screen.isPrimary,
  }));
  screens.sort((a, b) => Number(b.first) - Number(a.first));
  const { x: left, y: top, width, height } = placeInView(saved, screens);
  await devTools.browser.send('Browser.setWindowBounds', { windowId, bounds: { left, top, width, height } });
}

/** Returns the function that looks whether the window's bounds have changed. The first look is taken at once. */
function watchBounds({ devTools }: Browser, windowId: number, changed: WindowOptions['boundsChanged']) {
  let known = '';
  const look = async () => {
    const answer = await devTools.browser.send('Browser.getWindowBounds', { windowId }).catch(() => null);
    const { left: x, top: y, width, height, windowState } = answer?.bounds ?? {};
    if (windowState !== 'normal' || width === undefined || height === undefined) return;
    const bounds = { x, y, width, height };
    const now = JSON.stringify(bounds);
    if (known && now !== known) changed(bounds);
    known = now;
  };
  void look();
  return look;
}

/**
 * Lets the window show the program's own pages only. A link to anywhere else opens in the system's browser, and a window
 * that the page manages to open is closed.
 */
async function guard({ devTools, page, pageId }: Browser, { origin, referer }: WindowOptions) {
  const refererPatterns = (referer?.patterns ?? []).map((urlPattern) => ({ urlPattern }));
  /** By their sessions: what gets the address of the page that was refused, or null when it had come already. */
  const strays = new Map<string, (address: string | null) => void>();

  devTools.on('Fetch.requestPaused', (event, session) => {
    const { requestId, request, resourceType, frameId } = event;
    const isNavigation = resourceType === 'Document' && session.id === page.id && frameId === pageId;
    const turnAway = () => session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    const stray = strays.get(session.id ?? '');
    if (stray) {
      turnAway().then(
        () => stray(resourceType === 'Document' ? request.url : null),
        () => {},
      );
      return;
    }
    if (isNavigation && new URL(request.url).origin !== origin) {
      void openExternal(request.url);
      turnAway().catch(() => {});
      return;
    }
    const headers =
      referer && resourceType !== 'Document'
        ? Object.entries({ ...request.headers, Referer: referer.value }).map(([name, value]) => ({
            name,
            value,
          }))
        : undefined;
    session.send('Fetch.continueRequest', { requestId, headers }).catch(() => {}); // the page no longer waits for it
  });

  devTools.on('Target.attachedToTarget', async ({ sessionId, targetInfo }) => {
    const target = devTools.session(sessionId);
    try {
      if (isWindow(targetInfo)) {
        // It may not stay paused, or the page that opened it could hang. Its requests are refused instead.
        const refused = new Promise<string | null>((resolve) => strays.set(sessionId, resolve));
        await target.send('Fetch.enable', {});
        await target.send('Runtime.runIfWaitingForDebugger');
        const { targetId } = targetInfo;
        const address = await Promise.race([refused, pause(STRAY_MS)]);
        const now = address ? null : await devTools.browser.send('Target.getTargetInfo', { targetId });
        void openExternal(address ?? now?.targetInfo.url ?? '');
        await devTools.browser.send('Target.closeTarget', { targetId });
      } else if (targetInfo.type === 'service_worker' && referer) {
        await target.send('Fetch.enable', { patterns: refererPatterns });
      }
    } catch {
      // It has closed meanwhile.
    }
  });

  const patterns = [{ urlPattern: '*', resourceType: 'Document' as const }, ...refererPatterns];
  await page.send('Fetch.enable', { patterns });
}

async function installBridge({ devTools, page }: Browser, { bridge, origin, answer }: WindowOptions) {
  devTools.on('Runtime.bindingCalled', async ({ name, payload, executionContextId }, session) => {
    if (name !== HOST_BINDING || session.id !== page.id) return;
    const { id, channel, args } = JSON.parse(payload) as Question;
    try {
      const result =
        channel === 'window:open' ? await openExternal(String(args[0])) : await answer(channel, args);
      tell(page, { id, result }, executionContextId);
    } catch (error) {
      tell(page, { id, error: messageOf(error) }, executionContextId);
    }
  });
  // Binding and script only work once these two are enabled.
  await page.send('Runtime.enable');
  await page.send('Page.enable');
  await page.send('Runtime.addBinding', { name: HOST_BINDING });
  await page.send('Page.addScriptToEvaluateOnNewDocument', { source: bridgeScript(bridge, origin) });
}

/** Of a file that it can't save the browser says nothing. */
async function tellDownloads({ devTools, page }: Browser): Promise<void> {
  const addresses = new Map<string, string>();
  devTools.on('Browser.downloadWillBegin', ({ guid, url }) => addresses.set(guid, url));
  devTools.on('Browser.downloadProgress', ({ guid, state }) => {
    const address = addresses.get(guid);
    if (state === 'inProgress' || !address) return;
    addresses.delete(guid);
    const payload: DownloadEnd = { address, isSaved: state === 'completed' };
    tell(page, { event: DOWNLOAD_ENDED, payload });
  });
  await devTools.browser.send('Browser.setDownloadBehavior', { behavior: 'default', eventsEnabled: true });
}

/** Sends a message to the page that asked, or without a `contextId` to the open one. A reloaded page gets no answer. */
function tell(page: Session, message: HostMessage, contextId?: number): void {
  const detail = JSON.stringify(JSON.stringify(message));
  const expression = `dispatchEvent(new CustomEvent(${JSON.stringify(HOST_EVENT)}, { detail: ${detail} }))`;
  page.send('Runtime.evaluate', { expression, contextId }).catch(() => {});
}
