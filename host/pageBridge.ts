import type { Bridge, BridgeEvent, BridgeMethod, Host, LocalService } from './localService';

type Member = Bridge[string];

/**
 * Merges the services' bridges. Returns the members of the page's `desktopBridge`, and the function that handles its
 * requests. Events go to the current window.
 */
export function connectPage(services: readonly LocalService[], { window }: Pick<Host, 'window'>) {
  const bridge: Bridge = Object.assign({}, ...services.map((service) => service.bridge));
  const handlers = new Map<string, (...args: never[]) => unknown>();
  const connect = (member: Member): void => {
    if (member === true) return; // a constant: `isDesktop`
    if (isMethod(member)) handlers.set(member.channel, member.handle);
    else if (isEvent(member)) member.subscribe((payload) => window()?.send(member.event, payload));
    else for (const inner of Object.values(member)) connect(inner);
  };
  connect(bridge);
  return {
    bridge,
    async handleRequest(channel: string, args: unknown[]): Promise<unknown> {
      const handler = handlers.get(channel);
      if (!handler) throw new Error(`No such channel: ${channel}`);
      return handler(...(args as never[]));
    },
  };
}

const isMethod = (member: object): member is BridgeMethod<never[], unknown> =>
  'handle' in member && typeof member.handle === 'function';

const isEvent = (member: object): member is BridgeEvent<unknown> =>
  'subscribe' in member && typeof member.subscribe === 'function';
