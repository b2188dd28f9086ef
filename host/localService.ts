import type { Services } from '../common/services';
import type { ServiceDescriptor } from '../common/servicesRegistry';
import type { Environment } from './environment';
import type { Routes, Upgrades } from './loopbackServer';
import type { AppWindow } from './platform/appWindow';
import type { DesktopSettings } from './store';
import type { ServiceStatus } from './supervisor';
import type { Watches } from './watches';

/** What the host offers to its local services. */
export interface Host {
  environment: Environment;
  settings: DesktopSettings;
  /** The services on the internet, with their addresses. */
  outsideServices: Services;
  /** Null before the window opens, and where none can be had. */
  window(): AppWindow | null;
  watches: Watches;
}

/** Something that the host does for the page. Each file in `host/services` exports one, as `service`. */
export interface LocalService {
  /** Lower numbers start first and stop last. */
  order?: number;
  /** What has to be started and stopped. A `Supervisor` is one. */
  runs?: {
    start(): void | Promise<void>;
    stop(): void | Promise<void>;
    getStatus?(): ServiceStatus & { port?: number | null };
    /** A start from the services panel: the sailor, who has read what has to be fetched for it, agrees to that. */
    startByHand?(): void | Promise<void>;
  };
  /** The window opens only when it has started, because the page needs it at once. */
  beforeWindow?: true;
  /** Its place in the services panel. With `autoStart` false it starts when somebody asks for it there. */
  listed?: ServiceDescriptor;
  /** The members that it adds to the page's `desktopBridge`: questions, news, and groups of them. */
  bridge?: Bridge;
  /** Paths that it answers at the page's own address. */
  routes?: Routes;
  upgrades?: Upgrades;
}

export interface Bridge {
  readonly [name: string]: true | Question<never[], unknown> | News<unknown> | Bridge;
}

/** What the page may ask, and the answer. Arguments and answers travel as JSON. */
export interface Question<Args extends unknown[], Result> {
  readonly channel: string;
  readonly answer: (...args: Args) => Result;
}

/** What the host tells the page of its own accord. */
export interface News<Payload> {
  readonly event: string;
  /** Called once, at the start. What is told while no page listens is lost. */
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

/** The same `bridge` as the page sees it. Adding a listener returns the function that removes it. */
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
