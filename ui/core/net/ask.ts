import * as v from 'valibot';
import { isPageForData, reportsFailure } from '../../../common/reportsFailure';
import { cachedAt } from '../../../common/responseCaches';
import type { ServiceId } from '../../../common/services';
import { contentLanguage } from '../i18n/language';
import { textsIn } from '../i18n/texts';
import type { Answer } from './answer';
import { apiAddress, resolveApiProxyPort } from './apiProxy';
import { clearServiceError, httpFailure, reportServiceError } from './serviceStatus';
import { service } from './services';
import { answers } from './texts';

export interface AskOptions {
  signal?: AbortSignal;
  /** Fetched for later: what the sailor wants to see now goes first. */
  inBackground?: boolean;
}

/** What a question comes to. */
export type Settled<T> = Exclude<Answer<T>, { phase: 'loading' }>;

const MINUTE_MS = 60_000;

const isNothing = (value: unknown) => value == null || (Array.isArray(value) && value.length === 0);

async function read<T>(response: Response, schema: v.GenericSchema<unknown, T>): Promise<T> {
  if (!response.ok) throw new Error(httpFailure(response));
  const text = response.status === 204 ? 'null' : await response.text();
  if (isPageForData(response) || (text !== 'null' && reportsFailure(text))) throw new Error('no data');
  const checked = v.safeParse(schema, JSON.parse(text));
  if (!checked.success) throw new Error(v.summarize(checked.issues));
  return checked.output;
}

/**
 * Asks an outside service; `path` follows its address in `config/services.json`. A stored answer keeps the time at which
 * it came from the service. An empty list, or null, is the answer that nothing is there. Rejects only when it is
 * cancelled.
 */
export async function ask<T>(
  id: ServiceId,
  path: string,
  schema: v.GenericSchema<unknown, T>,
  { signal }: AskOptions = {},
): Promise<Settled<T>> {
  const t = textsIn(contentLanguage());
  const { url, name = id, fromPage, trueForMinutes = 0 } = service(id);
  if (!url) return { phase: 'failed', reason: t(answers.noAddress, { name }) };
  try {
    await resolveApiProxyPort();
    const response = await fetch(fromPage ? url + path : apiAddress(`/api/${id}${path}`), { signal });
    const value = await read(response, schema);
    const stored = cachedAt(response);
    if (stored === null) clearServiceError(id);
    if (isNothing(value)) return { phase: 'nothing' };
    const fetchedAt = stored ?? Date.now();
    return { phase: 'ready', value, fetchedAt, isOld: Date.now() - fetchedAt > trueForMinutes * MINUTE_MS };
  } catch (error) {
    signal?.throwIfAborted();
    const { message } = error as Error;
    reportServiceError(id, name, message);
    return { phase: 'failed', reason: t(answers.failed, { name, reason: message }) };
  }
}
