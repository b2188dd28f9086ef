import * as v from 'valibot';
import { boundedResponse } from '../../../common/boundedResponse';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';

/** The address as the sailor typed it; empty when none is set. */
export const getSignalKEndpoint = () => readSetting(SETTINGS_STORAGE_KEYS.signalKEndpoint, '');

/** The server's base address, with a scheme and without a slash at its end; empty when the text is no address. */
export function normalizeEndpointUrl(text: string): string {
  const bare = text.trim().replace(/\/+$/, '');
  const url = /^https?:\/\//i.test(bare) ? bare : `http://${bare}`;
  return bare && URL.canParse(url) ? url : '';
}

export interface SignalKEndpoints {
  /** Where commands go. */
  httpUrl: string;
  /** The stream, without a query. */
  wsUrl: string;
  version?: string;
}

const DiscoveryDocument = v.object({
  endpoints: v.optional(
    v.record(
      v.string(),
      v.object({
        'signalk-http': v.optional(v.string()),
        'signalk-ws': v.optional(v.string()),
        version: v.optional(v.string()),
      }),
    ),
  ),
  server: v.optional(v.object({ id: v.optional(v.string()), version: v.optional(v.string()) })),
});

const TIMEOUT_MS = 5000;

const fetchDiscovery = async (base: string) =>
  boundedResponse(
    await fetch(`${base}/signalk`, { signal: AbortSignal.timeout(TIMEOUT_MS), cache: 'no-store' }),
  );

/**
 * Asks a server for the addresses of its interfaces. Returns the default ones when it doesn't answer, since its stream may
 * still work; null when it answers, and has none.
 */
export async function discoverSignalK(endpoint: string): Promise<SignalKEndpoints | null> {
  const base = normalizeEndpointUrl(endpoint);
  if (!base) return null;
  const defaults = {
    httpUrl: `${base}/signalk/v1/api/`,
    wsUrl: `${base.replace(/^http/i, 'ws')}/signalk/v1/stream`,
  };
  try {
    const answer = await fetchDiscovery(base);
    if (!answer.ok) return null;
    const { endpoints = {} } = v.parse(DiscoveryDocument, await answer.json());
    const versions = Object.keys(endpoints);
    const endpoint = endpoints[versions.find((key) => key.startsWith('v1')) ?? versions[0] ?? ''];
    if (!endpoint) return null;
    return {
      httpUrl: endpoint['signalk-http'] ?? defaults.httpUrl,
      wsUrl: endpoint['signalk-ws'] ?? defaults.wsUrl,
      version: endpoint.version,
    };
  } catch {
    return { ...defaults, version: 'unknown' };
  }
}

/** Whether a server sends readings only after a login. It accepts the connection without one, and then sends nothing. */
export async function needsLogin({ httpUrl }: SignalKEndpoints): Promise<boolean> {
  const signal = AbortSignal.timeout(TIMEOUT_MS);
  const answer = await fetch(`${httpUrl.replace(/\/+$/, '')}/self`, { signal, cache: 'no-store' }).catch(
    () => null,
  );
  return answer?.status === 401;
}

export type SignalKTestResult =
  { ok: true; serverName: string; version?: string } | { ok: false; error: string };

/** Tests whether a Signal K server answers at an address. Returns its name, or the error. */
export async function testSignalK(endpoint: string): Promise<SignalKTestResult> {
  if (!endpoint.trim()) return { ok: false, error: 'No endpoint configured' };
  const base = normalizeEndpointUrl(endpoint);
  if (!base) return { ok: false, error: 'Invalid URL' };
  try {
    const answer = await fetchDiscovery(base);
    if (!answer.ok) return { ok: false, error: `HTTP ${answer.status}` };
    const { server } = v.parse(DiscoveryDocument, await answer.json());
    return { ok: true, serverName: server?.id ?? 'Signal K', version: server?.version };
  } catch (error) {
    return { ok: false, error: (error as Error).message || 'Connection failed' };
  }
}
