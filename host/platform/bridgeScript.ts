/** The function by which the bridge calls the host. It is removed before the page's own scripts run. */
export const HOST_BINDING = '__brivantaHost';
/** The DOM event that carries the host's responses and events to the bridge. */
export const HOST_EVENT = 'brivanta-host';

/** The channel that reports a moved or resized window. */
export const WINDOW_MOVED = 'window:moved';

/** The event that reports the end of a download. */
export const DOWNLOAD_ENDED = 'window:download';
export interface DownloadEnd {
  /** The address of the downloaded blob. */
  address: string;
  isSaved: boolean;
  /** Where the browser has saved it, if it tells. */
  file?: { name: string; folder: string } | undefined;
}

/** The message for a call of a bridge method by the page. */
export interface BridgeRequest {
  id: number;
  channel: string;
  args: unknown[];
}

/** The response to a request, or an event. */
export type HostMessage =
  { id: number; result?: unknown; error?: string } | { event: string; payload: unknown };

/**
 * The members of the page's `desktopBridge`: methods with their channel, events with their name, the value `true`, and groups of
 * members.
 */
export interface Members {
  readonly [name: string]: true | { readonly channel: string } | { readonly event: string } | Members;
}

/**
 * Defines `desktopBridge` in the page, before the page's own scripts run. This function is sent there as text, so it can't
 * use anything defined outside of it. The browser gives the binding to every frame; the bridge is only for the program's own
 * page.
 */
function installBridge(
  members: Members,
  origin: string,
  binding: string,
  eventName: string,
  windowMoved: string,
): void {
  const page = window as unknown as Record<string, unknown>;
  const send = page[binding] as ((text: string) => void) | undefined;
  delete page[binding];
  if (!send || window !== window.top || window.location.origin !== origin) return;

  let lastId = 0;
  const pendingRequests = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>();
  const listeners = new Map<string, Set<{ call(payload: unknown): void }>>();

  const ask = (channel: string, args: unknown[]) =>
    new Promise((resolve, reject) => {
      lastId++;
      send(JSON.stringify({ id: lastId, channel, args }));
      pendingRequests.set(lastId, { resolve, reject });
    });

  const listen = (event: string, callback: (payload: unknown) => void) => {
    const listener = { call: (payload: unknown) => callback(payload) };
    const eventListeners = listeners.get(event) ?? new Set();
    listeners.set(event, eventListeners.add(listener));
    return () => {
      eventListeners.delete(listener);
    };
  };

  window.addEventListener(eventName, (event) => {
    const message = JSON.parse((event as CustomEvent<string>).detail) as HostMessage;
    if ('event' in message) {
      for (const listener of [...(listeners.get(message.event) ?? [])]) listener.call(message.payload);
      return;
    }
    const request = pendingRequests.get(message.id);
    pendingRequests.delete(message.id);
    if (message.error === undefined) request?.resolve(message.result);
    else request?.reject(new Error(message.error));
  });

  const build = (table: Members): object =>
    Object.freeze(
      Object.fromEntries(
        Object.entries(table).map(([name, member]) => {
          if (member === true) return [name, true];
          const { channel, event } = member as { channel?: unknown; event?: unknown };
          if (typeof channel === 'string') return [name, (...args: unknown[]) => ask(channel, args)];
          if (typeof event === 'string') return [name, (callback: () => void) => listen(event, callback)];
          return [name, build(member as Members)];
        }),
      ),
    );
  Object.defineProperty(window, 'desktopBridge', { value: build(members), enumerable: true });

  // There is no event for a moved window. Polling here is cheap; from the host each poll would be a message.
  const bounds = () => [window.screenX, window.screenY, window.outerWidth, window.outerHeight].join();
  let lastBounds = bounds();
  setInterval(() => {
    if (bounds() === lastBounds) return;
    lastBounds = bounds();
    void ask(windowMoved, []);
  }, 1000);

  // A link to a new window goes straight to the system's browser, so that no empty window flashes up here.
  const openOutside = (address: string) => void ask('window:open', [new URL(address, document.baseURI).href]);
  window.open = (address = '') => {
    if (address) openOutside(String(address));
    return null;
  };
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement);
    if (event.defaultPrevented || !link?.href || link.download || ['', '_self'].includes(link.target)) return;
    event.preventDefault();
    openOutside(link.href);
  });
}

/** The source of the script that defines `desktopBridge`. */
export function bridgeScript(members: Members, origin: string): string {
  const values = [members, origin, HOST_BINDING, HOST_EVENT, WINDOW_MOVED].map((value) =>
    JSON.stringify(value),
  );
  return `(${installBridge})(${values.join(', ')})`;
}
