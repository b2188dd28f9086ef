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
  /** Null before the window opens, and when none can be opened. */
  window(): AppWindow | null;
  watches: Watches;
}

/** A service of the host for the page. Each file in `host/services` exports one, as `service`. */
export interface LocalService {
  /** Lower numbers start first and stop last. */
  order?: number;
  /** The running part, mostly a `Supervisor`. */
  runs?: {
    start(): void | Promise<void>;
    stop(): void | Promise<void>;
    getStatus?(): ServiceStatus & { port?: number | null };
    /** A start from the services panel, which names the downloads that the service needs: the sailor has agreed to them. */
    startByHand?(): void | Promise<void>;
  };
  /** The window waits for its start, because the page needs it at once. */
  beforeWindow?: true;
  /** Its line in the services panel. With `autoStart` false it is only started from there. */
  listed?: ServiceDescriptor;
  /** Members that it adds to the page's `desktopBridge`: questions, news, and groups of them. */
  bridge?: Bridge;
  /** HTTP routes on the page's own server. */
  routes?: Routes;
  /** Web socket handlers on the page's own server. */
  upgrades?: Upgrades;
}

export interface Bridge {
  readonly [name: string]: true | Question<never[], unknown> | News<unknown> | Bridge;
}

/** A request that the page can send, with its handler. Arguments and result travel as JSON. */
export interface Question<Args extends unknown[], Result> {
  readonly channel: string;
  readonly answer: (...args: Args) => Result;
}

/** An event that the host pushes to the page. */
export interface News<Payload> {
  readonly event: string;
  /** Subscribes to the source of the event. Called once, at the start; events are lost while no page listens. */
  readonly follow: (tell: (payload: Payload) => void) => void;
}

export const question = <Args extends unknown[], Result>(
  channel: string,
  answer: (...args: Args) => Result,
): Question<Args, Result> => ({ channel, answer });

export const news = <Payload>(event: string, follow: News<Payload>['follow']): News<Payload> => ({
  event,
  follow,
});

/**
 * The type of a service's `bridge` as the page sees it: a question is an async function, news a function that adds a
 * listener and returns the one that removes it.
 */
export type BridgeOf<Service extends (host: Host) => { bridge: Bridge }> = PageSide<
  ReturnType<Service>['bridge']
>;

type PageSide<Member> =
  Member extends Question<infer Args, infer Result>
    ? (...args: Args) => Promise<Awaited<Result>>
    : Member extends News<infer Payload>
      ? (listener: (payload: Payload) => void) => () => void
      : Member extends object
        ? { readonly [Name in keyof Member]: PageSide<Member[Name]> }
        : Member;
