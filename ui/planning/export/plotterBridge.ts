import * as v from 'valibot';
import { boundedResponse } from '../../../common/boundedResponse';
import {
  type BridgeSendResult,
  NMEA_BRIDGE_PORT,
  PLOTTER_FAILURES,
  type SentencesForPlotter,
} from '../../../common/nmeaBridge';
import { desktopBridge } from '../../core/net/desktopBridge';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';
import { storedValue } from '../../core/store/storedValue';
import { routeName } from '../routes/userRoute';
import { useUserRoutes } from '../routes/useUserRoutes';
import { buildRouteSentences, nameOfRoute, withNamesOfPlaces } from './nmeaRoute';
import type { RouteToExport } from './plotterGpx';

/**
 * The address of the plotter, a Raymarine Axiom, and the pause between two NMEA sentences in milliseconds. They are sent through
 * the bridge, a local server, because a page can't open a TCP connection.
 */
export type AxiomSettings = Omit<SentencesForPlotter, 'sentences'>;

export const DEFAULT_AXIOM_SETTINGS: AxiomSettings = { host: '', port: 10110, delay: 50 };

const { host, port, delay } = DEFAULT_AXIOM_SETTINGS;

export const axiomSettings = storedValue<AxiomSettings>(
  'brivanta-axiom-settings',
  v.object({
    host: v.fallback(v.string(), host),
    port: v.fallback(v.number(), port),
    delay: v.fallback(v.number(), delay),
  }),
  DEFAULT_AXIOM_SETTINGS,
);

const localUrl = (port: number) => `http://127.0.0.1:${port}`;

/**
 * Returns the URL of the bridge: the one that the sailor has entered, else that of the desktop program, else the default
 * port.
 */
async function nmeaBridgeUrl(): Promise<string> {
  const defaultUrl = localUrl(NMEA_BRIDGE_PORT);
  const configuredUrl = readSetting(SETTINGS_STORAGE_KEYS.nmeaBridge, '').trim().replace(/\/+$/, '');
  if (configuredUrl && configuredUrl !== defaultUrl) return configuredUrl;
  const desktopPort = await desktopBridge()?.getNmeaBridgePort();
  return desktopPort ? localUrl(desktopPort) : defaultUrl;
}

/** Whether a number is a valid TCP port. */
export const isPort = (port: number) => Number.isInteger(port) && port > 0 && port < 65_536;

const HEALTH_TIMEOUT_MS = 2000;

/** Whether the bridge answers and is ready to send. */
export async function checkBridgeHealth(): Promise<boolean> {
  try {
    const signal = AbortSignal.timeout(HEALTH_TIMEOUT_MS);
    const response = await fetch(`${await nmeaBridgeUrl()}/health`, { signal, cache: 'no-store' });
    const { ok } = (await boundedResponse(response).json()) as { ok?: unknown };
    return ok === true;
  } catch {
    return false;
  }
}

const Reply: v.GenericSchema<unknown, BridgeSendResult> = v.variant('ok', [
  v.object({ ok: v.literal(true), sent: v.number() }),
  v.object({
    ok: v.literal(false),
    error: v.optional(v.string()),
    why: v.fallback(v.optional(v.picklist(PLOTTER_FAILURES)), undefined),
    sent: v.optional(v.number()),
  }),
]);

/** Sends a route through the bridge. Never rejects: a failure is part of the result. */
export async function sendRouteToBridge(
  route: Pick<RouteToExport, 'id' | 'name' | 'waypoints'>,
  settings: AxiomSettings,
): Promise<BridgeSendResult> {
  const { routes } = useUserRoutes.getState();
  const name = nameOfRoute(
    route,
    routes.map((saved) => ({ id: saved.id, name: routeName(saved) })),
  );
  const savedPoints = routes.flatMap(({ waypoints }) => waypoints);
  const sentences = buildRouteSentences(name, withNamesOfPlaces(route.waypoints, savedPoints));
  try {
    const response = await fetch(`${await nmeaBridgeUrl()}/send`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...settings, sentences }),
    });
    const reply = v.safeParse(
      Reply,
      await boundedResponse(response)
        .json()
        .catch(() => null),
    );
    return reply.success ? reply.output : { ok: false, why: 'unreadable' };
  } catch {
    return { ok: false, why: 'noBridge' };
  }
}
