import { setTimeout as pause } from 'node:timers/promises';
import type { Protocol } from 'devtools-protocol';
import { type Browser, isWindow } from './browserProgram';
import { openExternal } from './openExternal';

/**
 * Maximum wait for the first request of a second window, which comes late on a busy computer. Then the window is closed in any
 * case.
 */
const SECOND_WINDOW_MS = 5000;

export interface PageRules {
  /** The origin of the program's own pages. The window shows no others, and no others get the bridge. */
  origin: string;
  /** Requests to these addresses carry this Referer header. */
  referer?: { patterns: string[]; value: string };
}

/**
 * Pictures come from web sites, by https. A site could redirect one to a device on the boat's network, such as a relay, which would
 * switch it. Such a device is reached by http: for https it would need a certificate that the browser trusts.
 */
const PICTURE_REDIRECTS = { urlPattern: 'http://*' };

/** Whether an address matches a pattern of the DevTools protocol, in which * stands for any characters. */
const matches = (pattern: string, address: string) =>
  new RegExp(`^${pattern.replace(/[.+?^$()|[\]\\{}]/g, '\\$&').replaceAll('*', '.*')}$`).test(address);

/** Whether an address is a page of the manual, the only one of the program that may have a second window. */
export const isManual = (address: string, origin: string) => address.startsWith(`${origin}/docs/`);

/** Whether a request is for a picture, and comes from a redirect. */
const isRedirectedPicture = ({ redirectedRequestId, request }: Protocol.Fetch.RequestPausedEvent) =>
  redirectedRequestId !== undefined && request.headers.Accept?.startsWith('image/');

/**
 * Keeps the window on the program's own pages. A link to another site opens in the system's browser, and so does the address
 * of a second window that the page manages to open: that window is closed, unless it shows the manual. No picture may be
 * redirected to http.
 */
export async function guardPages({ devTools, page, pageId }: Browser, { origin, referer }: PageRules) {
  const refererPatterns = (referer?.patterns ?? []).map((urlPattern) => ({ urlPattern }));
  /** Second windows by session id. Each callback gets the refused address, or null when the window's page was loaded already. */
  const secondWindows = new Map<string, (address: string | null) => void>();
  /** Session ids of the windows with the manual. */
  const manuals = new Set<string>();

  devTools.on('Fetch.requestPaused', (event, session) => {
    const { requestId, request, resourceType, frameId } = event;
    const isNavigation = resourceType === 'Document' && session.id === page.id && frameId === pageId;
    const refuse = () => session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    const onRefused = secondWindows.get(session.id ?? '');
    const isPage = resourceType === 'Document';
    // On a busy computer the page itself can load before its requests are intercepted. Those of its files name it.
    const pageAddress = isPage ? request.url : (request.headers.Referer ?? '');
    if (onRefused && isManual(pageAddress, origin) && session.id) {
      manuals.add(session.id);
      secondWindows.delete(session.id);
      onRefused(request.url);
    }
    if (manuals.has(session.id ?? '')) {
      const isLink = isPage && !isManual(request.url, origin);
      if (isLink) void openExternal(request.url);
      (isLink ? refuse() : session.send('Fetch.continueRequest', { requestId })).catch(() => {});
      return;
    }
    if (onRefused) {
      refuse().then(
        () => onRefused(resourceType === 'Document' ? request.url : null),
        () => {},
      );
      return;
    }
    if (isNavigation && new URL(request.url).origin !== origin) {
      void openExternal(request.url);
      refuse().catch(() => {});
      return;
    }
    if (isRedirectedPicture(event)) {
      refuse().catch(() => {});
      return;
    }
    const headers = referer?.patterns.some((pattern) => matches(pattern, request.url))
      ? Object.entries({ ...request.headers, Referer: referer.value }).map(([name, value]) => ({
          name,
          value,
        }))
      : undefined;
    session.send('Fetch.continueRequest', { requestId, headers }).catch(() => {}); // fails when the page has cancelled it
  });

  devTools.on('Target.attachedToTarget', async ({ sessionId, targetInfo }) => {
    const target = devTools.session(sessionId);
    try {
      if (isWindow(targetInfo)) {
        // A paused window could block the page that opened it. So the window runs, but its requests are refused.
        const refused = new Promise<string | null>((resolve) => secondWindows.set(sessionId, resolve));
        await target.send('Fetch.enable', {});
        await target.send('Runtime.runIfWaitingForDebugger');
        const { targetId } = targetInfo;
        const refusedAddress = await Promise.race([refused, pause(SECOND_WINDOW_MS)]);
        if (manuals.has(sessionId)) return;
        const current = refusedAddress
          ? null
          : await devTools.browser.send('Target.getTargetInfo', { targetId });
        const address = refusedAddress ?? current?.targetInfo.url ?? '';
        if (isManual(address, origin)) {
          manuals.add(sessionId);
          secondWindows.delete(sessionId);
          return;
        }
        void openExternal(address);
        await devTools.browser.send('Target.closeTarget', { targetId });
      } else if (targetInfo.type === 'service_worker') {
        await target.send('Fetch.enable', { patterns: [PICTURE_REDIRECTS, ...refererPatterns] });
      }
    } catch {
      // The window or worker has closed meanwhile.
    }
  });

  const patterns = [
    { urlPattern: '*', resourceType: 'Document' as const },
    { ...PICTURE_REDIRECTS, resourceType: 'Image' as const },
    ...refererPatterns,
  ];
  await page.send('Fetch.enable', { patterns });
}
