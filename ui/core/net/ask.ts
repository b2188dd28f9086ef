import * as v from 'valibot';
import { checksumOf } from '../../../common/checksumOf';
import { isPageForData, reportsFailure } from '../../../common/reportsFailure';
import { cachedAt } from '../../../common/responseCaches';
import type { ServiceId } from '../../../common/services';
import type { Text, Values } from '../i18n/texts';
import { readSetting, type SettingStorageKey } from '../settings/settings';
import type { Answer } from './answer';
import { needsRelay, refuseResponse, serviceAddress } from './apiProxy';
import { forPlacesIn } from './hourlyResponse';
import { pause } from './pause';
import {
  BAD_GATEWAY,
  type FetchOptions,
  fetchService,
  rateLimitedFetch,
  ratePause,
} from './rateLimitedFetch';
import { storedResponse, storeResponse } from './responseStore';
import { clearServiceError, reportServiceError } from './serviceStatus';
import { service } from './services';
import { shareRequests } from './shareRequests';
import { requestFailures } from './texts';

/** Requests data from outside services, with a cache and fallback services. The main function is `ask`. */

/** The outcome of a finished request: ready, nothing or failed. */
export type Settled<T> = Exclude<Answer<T>, { phase: 'loading' }>;

export interface AskOptions<T = unknown>
  extends Pick<FetchOptions, 'signal' | 'isLowPriority' | 'onWait' | 'skipCache'> {
  /** Called with the new response if the service was slow and `ask` has returned a stale one in the meantime. */
  onNewer?: (result: Settled<T>) => void;
  /** Background request: returns a stale response only if the request fails, not if the service is slow. */
  waitForNew?: boolean;
  /** A failure isn't put on the list of failing services, because nobody has asked for these data. */
  isQuiet?: boolean;
}

/** Validates and transforms a response: a schema for its JSON, or a function, which can have a large text read in a worker. */
type Schema<T> = v.GenericSchema<unknown, T> | ((text: string) => Promise<T>);

interface Dated<T> {
  value: T;
  fetchedAt: number;
}

const MINUTE_MS = 60_000;
/** After this time a stale response is returned if there is one. */
const STALE_FALLBACK_MS = 3000;

/** Why a request failed. `message` is for the list of failing services, `text` for the view that has made the request. */
class Failure extends Error {
  readonly text: Text;
  readonly values: Values;
  constructor(message: string, text: Text, values: Values = {}) {
    super(message);
    this.text = text;
    this.values = values;
  }
}

const refused = (message: string, reason = message) =>
  new Failure(message, requestFailures.refused, { reason });
const unreachable = () => new Failure('Connection failed', requestFailures.unreachable);

/** The parsed JSON, or the text itself where it isn't JSON. */
function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** The service's own error message in a response. Services name the field differently. */
function errorMessageIn(text: string): string | null {
  const match = /"(?:reason|message|remark|error)"\s*:\s*("(?:[^"\\]|\\.)+")/.exec(text);
  return match ? String(parse(match[1] ?? '')) : null;
}

/** The body of a successful response. Throws a `Failure` for any other. */
async function textOf(response: Response, id: ServiceId): Promise<string> {
  const { ok, status } = response;
  if (!service(id).pages && isPageForData(response)) throw unreachable(); // a captive portal
  if (status === BAD_GATEWAY) throw unreachable();
  if (status === 404 && needsRelay(id)) throw new Failure('HTTP 404', requestFailures.noRelay);
  if (status === 429) {
    const limit = ratePause(id)?.limit ?? 'minute';
    throw new Failure(`HTTP 429 (${limit})`, requestFailures[limit]);
  }
  const text = status === 204 ? 'null' : await response.text();
  // The error message of a service with a key could contain the key.
  const reason = () => (service(id).keySetting ? null : errorMessageIn(text));
  if (!ok) throw refused(`HTTP ${status}`, reason() ?? `HTTP ${status}`);
  if (reportsFailure(text)) throw refused(reason() ?? 'no data');
  return text;
}

/**
 * Checksums of the responses that are being read, or whose reading has crashed the page. They are in sessionStorage, which survives
 * a crash of the page, but not the end of the program: on a full disk localStorage would bring back old ones.
 */
const UNFINISHED = 'unfinished-answers';
const MAX_CRASHES = 20;

function unfinishedReads(): string[] {
  try {
    return sessionStorage.getItem(UNFINISHED)?.split(' ') ?? [];
  } catch {
    return []; // in a worker, for example
  }
}

function storeUnfinished(checksums: readonly string[]) {
  try {
    sessionStorage.setItem(UNFINISHED, checksums.join(' '));
  } catch {
    // Without it, a response can crash the page again.
  }
}

/**
 * Validates and transforms the response to a request with its schema. One that has crashed the page before is refused, and so is the
 * weather of other places.
 */
async function read<T>(path: string, text: string, schema: Schema<T>): Promise<T> {
  if (typeof schema === 'function')
    return schema(text).catch((error) => {
      console.warn(error);
      throw new Failure('no data', requestFailures.unusable);
    });
  const checksum = checksumOf(text);
  const crashes = unfinishedReads();
  try {
    if (crashes.includes(checksum)) throw new Error('This response has crashed the page');
    storeUnfinished([...crashes.slice(-MAX_CRASHES), checksum]);
    return v.parse(schema, forPlacesIn(path, parse(text)), { abortEarly: true });
  } catch (error) {
    console.warn(error instanceof v.ValiError ? v.summarize(error.issues) : error);
    throw new Failure('no data', requestFailures.unusable);
  } finally {
    storeUnfinished(crashes);
  }
}

/** The API key that the sailor has entered in the settings; empty without one. */
const sailorsKey = (id: ServiceId) => {
  const { keySetting } = service(id);
  return keySetting ? readSetting(keySetting as SettingStorageKey, '').trim() : '';
};

/** When a response becomes stale: never, unless the service has `trueForMinutes`. */
export const staleAtMs = (id: ServiceId, fetchedAt: number) =>
  fetchedAt + (service(id).trueForMinutes ?? Number.POSITIVE_INFINITY) * MINUTE_MS;

/** A response from the future counts as stale: it was stored while the computer's clock was wrong, and its age is unknown. */
const isFresh = (id: ServiceId, { fetchedAt }: { fetchedAt: number }) =>
  fetchedAt <= Date.now() && Date.now() < staleAtMs(id, fetchedAt);

/** The service's id in the list of failing services: "open-meteo". */
const statusId = (id: ServiceId) => id.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

interface Fetched<T> extends Dated<T> {
  text: string;
  /** False if it comes from the host's cache. */
  isNew: boolean;
}

/**
 * A service and its fallbacks, in the order in which they are tried. The address in the sailor's settings comes first; if it
 * belongs to a known service, that service's terms apply.
 */
function servicesToAsk(id: ServiceId): ServiceId[] {
  const candidates = [id, ...((service(id).others ?? []) as ServiceId[])];
  const custom = candidates.find((candidate) => service(candidate).addressSetting);
  const customAddress = custom && serviceAddress(custom);
  const first = customAddress
    ? (candidates.find((candidate) => service(candidate).url === customAddress) ?? custom)
    : id;
  return [first, ...candidates.filter((candidate) => candidate !== first && candidate !== custom)];
}

/** Asks a service, then its fallbacks until one has a fresh response. Without any, returns the first stale response. */
async function askWithFallbacks<T>(id: ServiceId, path: string, schema: Schema<T>, options: FetchOptions) {
  const candidates = servicesToAsk(id);
  let staleResult: Fetched<T> | undefined;
  let firstError: unknown;
  for (const candidate of candidates) {
    // Only the last candidate is retried when it refuses requests for a minute: trying the next one is faster.
    const request = candidate === candidates.at(-1) ? fetchService : rateLimitedFetch;
    try {
      const response = await request(candidate, path, options);
      const text = await textOf(response, candidate);
      const storedAt = cachedAt(response);
      const result: Fetched<T> = {
        value: await read(path, text, schema),
        text,
        isNew: storedAt === null,
        fetchedAt: storedAt ?? Date.now(),
      };
      if (isFresh(id, result)) return result;
      staleResult ??= result;
    } catch (error) {
      options.signal?.throwIfAborted();
      if (error instanceof Failure && error.text === requestFailures.unusable)
        refuseResponse(candidate, path);
      firstError ??= error;
    }
  }
  if (staleResult) return staleResult;
  throw firstError;
}

/** Fetches, validates and stores a response. Reports success or failure to the list of failing services. */
async function fetchNew<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
  { isQuiet, ...options }: FetchOptions & Pick<AskOptions, 'isQuiet'>,
) {
  const { url, name = id, trueForMinutes, keptDays, keyHeader, tellsItself } = service(id);
  // With `tellsItself` a failure is shown in place of the service's data, and not in the list.
  const report = (message: string) =>
    !(tellsItself || isQuiet) && reportServiceError(statusId(id), name, message);
  try {
    const pathWithKey = path.replace('{key}', encodeURIComponent(sailorsKey(id)));
    const headers = keyHeader && { headers: { [keyHeader]: sailorsKey(id) } };
    const { text, isNew, value, fetchedAt } = await askWithFallbacks(id, pathWithKey, schema, {
      ...options,
      ...headers,
    });
    if (isNew) clearServiceError(statusId(id));
    // The host returns a stale response only if it can't reach the service either.
    if (!isFresh(id, { fetchedAt })) report('Connection failed');
    else if (trueForMinutes) {
      await storeResponse(url + path, { text, fetchedAt }, keptDays).catch(() => {}); // the response is good without a copy
    }
    return { value, fetchedAt };
  } catch (error) {
    options.signal?.throwIfAborted();
    const failure = error instanceof Failure ? error : unreachable();
    report(failure.message);
    throw failure;
  }
}

/** The requests in flight, by the schema that reads their response. */
const requestsBySchema = new WeakMap<Schema<unknown>, ReturnType<typeof shareRequests<Dated<unknown>>>>();

/** Like `fetchNew`, but joins an equal request that is in flight. */
function fetchShared<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
  { signal, isLowPriority, onWait, skipCache, isQuiet }: AskOptions<T>,
): Promise<Dated<T>> {
  const share = requestsBySchema.get(schema) ?? shareRequests<Dated<unknown>>();
  requestsBySchema.set(schema, share);
  const fetchIt = (sharedSignal: AbortSignal) =>
    fetchNew(id, path, schema, { isLowPriority, onWait, skipCache, isQuiet, signal: sharedSignal });
  return share(`${id} ${path} ${isLowPriority} ${skipCache ? 'new' : ''}`, fetchIt, signal) as Promise<
    Dated<T>
  >;
}

/** The stored response, fresh or stale; null if there is none. */
export async function findStored<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
): Promise<Dated<T> | null> {
  const { url, trueForMinutes, servesAroundDeg = 0 } = service(id);
  if (!trueForMinutes) return null;
  try {
    const stored = await storedResponse(url + path, servesAroundDeg);
    return stored && { value: await read(path, stored.text, schema), fetchedAt: stored.fetchedAt };
  } catch {
    return null; // unreadable, or stored by a version with another schema
  }
}

/** The stored response, fresh or stale; null if there is none. Sends no request. */
export const readStoredData = async <T>(id: ServiceId, path: string, schema: Schema<T>): Promise<T | null> =>
  (await findStored(id, path, schema))?.value ?? null;

/** Whether a response is stored for offline use, fresh or stale. */
export async function hasStoredResponse(id: ServiceId, path: string): Promise<boolean> {
  return (await findStored(id, path, v.unknown())) !== null;
}

/**
 * Returns the stored response while it is fresh, else a new one. If the service fails or is slow, returns the stale one, and
 * calls `onNewer` if the new one arrives later.
 */
async function find<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
  options: AskOptions<T>,
  onNewer: (result: Dated<T>) => void,
): Promise<Dated<T>> {
  const stored = await findStored(id, path, schema);
  if (stored && isFresh(id, stored) && !options.skipCache) return stored;
  const fetched = fetchShared(id, path, schema, options);
  if (!stored) return fetched;
  const newest = fetched.then(
    // The host's cache may return a response older than the stored one.
    (result) => (result.fetchedAt < stored.fetchedAt && stored.fetchedAt <= Date.now() ? stored : result),
    () => {
      options.signal?.throwIfAborted();
      return stored;
    },
  );
  if (options.waitForNew) return newest;
  let hasReturnedStored = false;
  newest.then(
    (result) => {
      if (hasReturnedStored && result !== stored) onNewer(result);
    },
    () => {}, // cancelled
  );
  const returnStored = () => {
    hasReturnedStored = true;
    return stored;
  };
  return Promise.race([newest, pause(STALE_FALLBACK_MS, options.signal).then(returnStored)]);
}

/**
 * Requests data from an outside service, or from the cache while its response is fresh. `path` is appended to the service's
 * URL in `config/services.json`; {key} in it stands for the sailor's API key. `schema` validates and transforms the response;
 * if it returns an empty list or null, the phase is "nothing". Rejects only when cancelled.
 */
export async function ask<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
  options: AskOptions<T> = {},
): Promise<Settled<T>> {
  const { url, name = id, keyHeader } = service(id);
  const failed = (text: Text, values?: Values): Settled<T> => ({
    phase: 'failed',
    reason: { text, values: { name, ...values } },
    ...(text === requestFailures.unreachable && { isOffline: true }),
  });
  if (!url) return failed(requestFailures.noAddress);
  if ((keyHeader || path.includes('{key}')) && !sailorsKey(id)) return failed(requestFailures.noKey);
  const settle = ({ value, fetchedAt }: Dated<T>): Settled<T> => {
    const isOld = !isFresh(id, { fetchedAt });
    const isNothing = value == null || (Array.isArray(value) && value.length === 0);
    if (!isNothing) return { phase: 'ready', value, fetchedAt, isOld };
    // A stale response without data doesn't mean that there is still nothing.
    return isOld ? failed(requestFailures.unreachable) : { phase: 'nothing' };
  };
  try {
    return settle(
      await find(id, path, schema, options, (result) => {
        if (!options.signal?.aborted) options.onNewer?.(settle(result));
      }),
    );
  } catch (error) {
    if (!(error instanceof Failure)) throw error;
    return failed(error.text, error.values);
  }
}
