import * as v from 'valibot';
import { isPageForData, reportsFailure } from '../../../common/reportsFailure';
import { cachedAt } from '../../../common/responseCaches';
import type { ServiceId } from '../../../common/services';
import type { Text, Values } from '../i18n/texts';
import { readSetting, type SettingStorageKey } from '../settings/settings';
import type { Answer } from './answer';
import { storeAnswer, storedAnswer } from './answerStore';
import { serviceAddress } from './apiProxy';
import { pause } from './pause';
import {
  BAD_GATEWAY,
  type FetchOptions,
  fetchService,
  rateLimitedFetch,
  ratePause,
} from './rateLimitedFetch';
import { clearServiceError, reportServiceError } from './serviceStatus';
import { service } from './services';
import { shareRequests } from './shareRequests';
import { answers } from './texts';

/** The result of a request. */
export type Settled<T> = Exclude<Answer<T>, { phase: 'loading' }>;

export interface AskOptions<T = unknown> extends Pick<FetchOptions, 'signal' | 'isLowPriority' | 'onWait'> {
  /** Called with the new answer when a slow service was answered for by an old one in the meantime. */
  onNewer?: (answer: Settled<T>) => void;
  /** Background request: gives the stored answer only if the request fails. */
  waitForNew?: boolean;
  /** The sailor wants a new answer, also while the stored one is fresh. */
  skipCache?: boolean;
}

type Schema<T> = v.GenericSchema<unknown, T>;

interface Found<T> {
  value: T;
  fetchedAt: number;
}

const MINUTE_MS = 60_000;
/** Timeout when there is an old answer to give instead. */
const PATIENCE_MS = 3000;

/** Why there is no new answer: a short text for the list of failing services, and a sentence for the caller. */
class Failure extends Error {
  readonly text: Text;
  readonly values: Values;
  constructor(message: string, text: Text, values: Values = {}) {
    super(message);
    this.text = text;
    this.values = values;
  }
}

const refused = (message: string, reason = message) => new Failure(message, answers.refused, { reason });
const unreachable = () => new Failure('Connection failed', answers.unreachable);

/** The parsed JSON, or the text itself where it isn't JSON. */
function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** The service's own error message. Each service names the field differently. */
function wordsIn(text: string): string | null {
  const found = /"(?:reason|message|remark|error)"\s*:\s*("(?:[^"\\]|\\.)+")/.exec(text);
  return found ? String(parse(found[1] ?? '')) : null;
}

async function textOf(response: Response, id: ServiceId): Promise<string> {
  const { ok, status } = response;
  if (!service(id).pages && isPageForData(response)) throw unreachable(); // a captive portal
  if (status === BAD_GATEWAY) throw unreachable();
  if (status === 429) {
    const limit = ratePause(id)?.limit ?? 'minute';
    throw new Failure(`HTTP 429 (${limit})`, answers[limit]);
  }
  const text = status === 204 ? 'null' : await response.text();
  // Null for a service with a key of the sailor's: a refusal may repeat it.
  const words = () => (service(id).keySetting ? null : wordsIn(text));
  if (!ok) throw refused(`HTTP ${status}`, words() ?? `HTTP ${status}`);
  if (reportsFailure(text)) throw refused(words() ?? 'no data');
  return text;
}

function read<T>(text: string, schema: Schema<T>): T {
  const checked = v.safeParse(schema, parse(text), { abortEarly: true });
  if (checked.success) return checked.output;
  console.warn(v.summarize(checked.issues));
  throw new Failure('no data', answers.unusable);
}

const sailorsKey = (id: ServiceId) => {
  const { keySetting } = service(id);
  return keySetting ? readSetting(keySetting as SettingStorageKey, '').trim() : '';
};

/** When an answer becomes stale. */
export const staleAtMs = (id: ServiceId, fetchedAt: number) =>
  fetchedAt + (service(id).trueForMinutes ?? Number.POSITIVE_INFINITY) * MINUTE_MS;

/** An answer from the future was stored while the computer's clock was wrong: nobody knows its age. */
const isFresh = (id: ServiceId, { fetchedAt }: { fetchedAt: number }) =>
  fetchedAt <= Date.now() && Date.now() < staleAtMs(id, fetchedAt);

/** As the list of failing services knows it: "open-meteo". */
const statusId = (id: ServiceId) => id.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

interface Fresh<T> extends Found<T> {
  text: string;
  /** Whether it is fresh from the service, and not from the host's cache. */
  isNew: boolean;
}

/** A service and its fallbacks. The one whose address the sailor has set comes first. */
function turnsOf(id: ServiceId): ServiceId[] {
  const all = [id, ...((service(id).others ?? []) as ServiceId[])];
  const own = all.find((one) => service(one).addressSetting);
  const address = own && serviceAddress(own);
  const first = address ? (all.find((one) => service(one).url === address) ?? own) : id;
  return [first, ...all.filter((one) => one !== first && one !== own)];
}

/** The answer of the service, or of its first fallback with a fresh one; else the first stale one. */
async function askInTurn<T>(id: ServiceId, path: string, schema: Schema<T>, options: FetchOptions) {
  const turns = turnsOf(id);
  let old: Fresh<T> | undefined;
  let failure: unknown;
  for (const one of turns) {
    // With a fallback to ask, a refusal for the minute needn't be waited out.
    const request = one === turns.at(-1) ? fetchService : rateLimitedFetch;
    try {
      const response = await request(one, path, options);
      const text = await textOf(response, one);
      const storedAt = cachedAt(response);
      const isNew = storedAt === null;
      const fresh: Fresh<T> = { value: read(text, schema), text, isNew, fetchedAt: storedAt ?? Date.now() };
      if (isFresh(id, fresh)) return fresh;
      old ??= fresh;
    } catch (error) {
      options.signal?.throwIfAborted();
      failure ??= error;
    }
  }
  if (old) return old;
  throw failure;
}

/** A new answer, validated and stored. Success or failure is reported to the list of failing services. */
async function fetchNew<T>(id: ServiceId, path: string, schema: Schema<T>, options: FetchOptions) {
  const { url, name = id, trueForMinutes, keptDays, keyHeader, tellsItself } = service(id);
  const report = (message: string) => !tellsItself && reportServiceError(statusId(id), name, message);
  try {
    const asked = path.replace('{key}', encodeURIComponent(sailorsKey(id)));
    const headers = keyHeader && { headers: { [keyHeader]: sailorsKey(id) } };
    const { text, isNew, ...found } = await askInTurn(id, asked, schema, { ...options, ...headers });
    if (isNew) clearServiceError(statusId(id));
    // The host gives an old answer only when it can't reach the service either.
    if (!isFresh(id, found)) report('Connection failed');
    else if (trueForMinutes) {
      const { fetchedAt } = found;
      await storeAnswer(url + path, { text, fetchedAt }, keptDays).catch(() => {}); // as good without a copy
    }
    return found;
  } catch (error) {
    options.signal?.throwIfAborted();
    const failure = error instanceof Failure ? error : unreachable();
    report(failure.message);
    throw failure;
  }
}

type Share = ReturnType<typeof shareRequests<Found<unknown>>>;
const shares = new WeakMap<Schema<unknown>, Share>();

/** Equal requests in flight are shared. */
function shareNew<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
  { signal, isLowPriority, onWait }: AskOptions<T>,
): Promise<Found<T>> {
  const share = shares.get(schema) ?? shareRequests<Found<unknown>>();
  shares.set(schema, share);
  const begin = (ended: AbortSignal) => fetchNew(id, path, schema, { isLowPriority, onWait, signal: ended });
  return share(`${id} ${path} ${isLowPriority}`, begin, signal) as Promise<Found<T>>;
}

async function findStored<T>(id: ServiceId, path: string, schema: Schema<T>): Promise<Found<T> | null> {
  const { url, trueForMinutes, servesAroundDeg = 0 } = service(id);
  if (!trueForMinutes) return null;
  try {
    const stored = await storedAnswer(url + path, servesAroundDeg);
    return stored && { value: read(stored.text, schema), fetchedAt: stored.fetchedAt };
  } catch {
    return null; // stored in another shape, or the store can't be read
  }
}

/** The stored answer, of whatever age; null without one. Asks nobody. */
export const readStoredAnswer = async <T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
): Promise<T | null> => (await findStored(id, path, schema))?.value ?? null;

/** Whether an answer is stored, of whatever age, for when there is no network. */
export async function hasStoredAnswer(id: ServiceId, path: string): Promise<boolean> {
  return (await findStored(id, path, v.unknown())) !== null;
}

/** The stored answer while it is fresh, else a new one, else the stale one, which a new one can follow. */
async function find<T>(
  id: ServiceId,
  path: string,
  schema: Schema<T>,
  options: AskOptions<T>,
  onNewer: (found: Found<T>) => void,
): Promise<Found<T>> {
  const stored = await findStored(id, path, schema);
  if (stored && isFresh(id, stored) && !options.skipCache) return stored;
  const asked = shareNew(id, path, schema, options);
  if (!stored) return asked;
  const newest = asked.then(
    (found) => (found.fetchedAt < stored.fetchedAt && stored.fetchedAt <= Date.now() ? stored : found),
    () => {
      options.signal?.throwIfAborted();
      return stored;
    },
  );
  if (options.waitForNew) return newest;
  let isOldGiven = false;
  newest.then(
    (found) => isOldGiven && found !== stored && onNewer(found),
    () => {}, // cancelled
  );
  const giveOld = () => {
    isOldGiven = true;
    return stored;
  };
  return Promise.race([newest, pause(PATIENCE_MS, options.signal).then(giveOld)]);
}

/**
 * Asks an outside service. `path` follows its address in `config/services.json`, with {key} where the sailor's own key
 * belongs. The answer is what `schema` makes of it; an empty list or null means that nothing is there. An answer from a
 * store keeps its age. Rejects only when it is cancelled.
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
    ...(text === answers.unreachable && { isOffline: true }),
  });
  if (!url) return failed(answers.noAddress);
  if ((keyHeader || path.includes('{key}')) && !sailorsKey(id)) return failed(answers.noKey);
  const settle = ({ value, fetchedAt }: Found<T>): Settled<T> => {
    const isOld = !isFresh(id, { fetchedAt });
    const isNothing = value == null || (Array.isArray(value) && value.length === 0);
    if (!isNothing) return { phase: 'ready', value, fetchedAt, isOld };
    // That nothing was there days ago says nothing about now.
    return isOld ? failed(answers.unreachable) : { phase: 'nothing' };
  };
  try {
    return settle(
      await find(id, path, schema, options, (found) => {
        if (!options.signal?.aborted) options.onNewer?.(settle(found));
      }),
    );
  } catch (error) {
    if (!(error instanceof Failure)) throw error;
    return failed(error.text, error.values);
  }
}
