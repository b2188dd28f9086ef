import type { Services } from '../common/services';
import type { ServiceDescriptor } from '../common/servicesRegistry';
import type { Environment } from './environment';
import type { Routes, Upgrades } from './loopbackServer';
import type { AppWindow } from './platform/appWindow';
import type { DesktopSettings } from './store';
import type { ServiceStatus } from './supervisor';
import type { Watches } from './watches';

/** What a local service gets from the host. */
export interface Host {
  environment: Environment;
  settings: DesktopSettings;
  /** The services on the internet, with their addresses. */
  outsideServices: Services;
  /** Null while there is no window: before it opens, while a crashed one is replaced, and if none can be opened. */
  window(): AppWindow | null;
  watches: Watches;
}

/** A service of the host for the page. Each file in `host/services` exports one, as `service`. */
export interface LocalService {
  /** Lower numbers start first and stop last. */
  order?: number;
  /** Starts and stops with the program. Usually a `Supervisor`. */
  lifecycle?: {
    start(): void | Promise<void>;
    stop(): void | Promise<void>;
    getStatus?(): ServiceStatus & { port?: number | null };
    /**
     * Called in place of `start` when the sailor starts the service in the services panel. It may download what the service needs,
     * because the panel shows beforehand what that is.
     */
    startByHand?(): void | Promise<void>;
  };
  /** The window opens only after this service has started, because the page needs it at once. */
  beforeWindow?: true;
  /** Its line in the services panel. With `autoStart` false it is only started from there. */
  panelEntry?: ServiceDescriptor;
  /** Members that it adds to the page's `desktopBridge`: methods, events, and groups of them. */
  bridge?: Bridge;
  /** HTTP routes on the page's own server. */
  routes?: Routes;
  /** Web socket handlers on the page's own server. */
  upgrades?: Upgrades;
}

/** Members for the page's `desktopBridge`, by name. `true` is a plain value that the page can read. */
export interface Bridge {
  readonly [name: string]: true | BridgeMethod<never[], unknown> | BridgeEvent<unknown> | Bridge;
}

/** A request that the page can send, with its handler. Arguments and result travel as JSON. */
export interface BridgeMethod<Args extends unknown[], Result> {
  readonly channel: string;
  readonly handle: (...args: Args) => Result;
}

/** An event that the host pushes to the page. */
export interface BridgeEvent<Payload> {
  readonly event: string;
  /** Subscribes to the source of the event. Called once, at the start; events are lost while no page listens. */
  readonly subscribe: (emit: (payload: Payload) => void) => void;
}

export const bridgeMethod = <Args extends unknown[], Result>(
  channel: string,
  handle: (...args: Args) => Result,
): BridgeMethod<Args, Result> => ({ channel, handle });

export const bridgeEvent = <Payload>(
  event: string,
  subscribe: BridgeEvent<Payload>['subscribe'],
): BridgeEvent<Payload> => ({
  event,
  subscribe,
});

/**
 * The type of a service's `bridge` as the page sees it: a method is an async function, an event a function that adds a
 * listener and returns the unsubscribe function.
 */
export type BridgeOf<Service extends (host: Host) => { bridge: Bridge }> = PageSide<
  ReturnType<Service>['bridge']
>;

type PageSide<Member> =
  Member extends BridgeMethod<infer Args, infer Result>
    ? (...args: Args) => Promise<Awaited<Result>>
    : Member extends BridgeEvent<infer Payload>
      ? (listener: (payload: Payload) => void) => () => void
      : Member extends object
        ? { readonly [Name in keyof Member]: PageSide<Member[Name]> }
        : Member;
