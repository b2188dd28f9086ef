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
  /** The address for commands. */
  httpUrl: string;
  /** The address of the stream, without a query. */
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
 * Asks a server for the addresses of its interfaces. If it doesn't respond, returns the default addresses, because its stream
 * may still work. Returns null if it responds with an error, or lists no interfaces.
 */
export async function discoverSignalK(endpoint: string): Promise<SignalKEndpoints | null> {
  const base = normalizeEndpointUrl(endpoint);
  if (!base) return null;
  const defaults = {
    httpUrl: `${base}/signalk/v1/api/`,
    wsUrl: `${base.replace(/^http/i, 'ws')}/signalk/v1/stream`,
  };
  try {
    const response = await fetchDiscovery(base);
    if (!response.ok) return null;
    const { endpoints = {} } = v.parse(DiscoveryDocument, await response.json());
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

/**
 * Whether a server sends readings only after a login. Such a server accepts connections without a login, but sends nothing to
 * them.
 */
export async function needsLogin({ httpUrl }: SignalKEndpoints): Promise<boolean> {
  const signal = AbortSignal.timeout(TIMEOUT_MS);
  const response = await fetch(`${httpUrl.replace(/\/+$/, '')}/self`, { signal, cache: 'no-store' }).catch(
    () => null,
  );
  return response?.status === 401;
}

export type SignalKTestResult =
  { ok: true; serverName: string; version?: string } | { ok: false; error: string };

/** Tests whether a Signal K server responds at an address. Returns its name, or the error. */
export async function testSignalK(endpoint: string): Promise<SignalKTestResult> {
  if (!endpoint.trim()) return { ok: false, error: 'No endpoint configured' };
  const base = normalizeEndpointUrl(endpoint);
  if (!base) return { ok: false, error: 'Invalid URL' };
  try {
    const response = await fetchDiscovery(base);
    if (!response.ok) return { ok: false, error: `HTTP ${response.status}` };
    const { server } = v.parse(DiscoveryDocument, await response.json());
    return { ok: true, serverName: server?.id ?? 'Signal K', version: server?.version };
  } catch (error) {
    return { ok: false, error: (error as Error).message || 'Connection failed' };
  }
}
