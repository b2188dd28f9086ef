import { useEffect, useRef, useState } from 'react';
import type * as v from 'valibot';
import type { ServiceId } from '../../../common/services';
import type { Answer } from './answer';
import { ask, type Settled } from './ask';
import { useReportState } from './reportState';

/** A failed service is asked again after this long, and none more often. */
const AGAIN_MS = 60_000;

/**
 * What a service answers, for as long as the view is shown: asked anew when the path changes and when the answer is no
 * longer true. Its state shows at the layer's switch. Null while the path is null: then nothing is asked.
 */
export function useAnswer<T>(id: ServiceId, path: string, schema: v.GenericSchema<unknown, T>): Answer<T>;
export function useAnswer<T>(
  id: ServiceId,
  path: string | null,
  schema: v.GenericSchema<unknown, T>,
): Answer<T> | null;
export function useAnswer<T>(id: ServiceId, path: string | null, schema: v.GenericSchema<unknown, T>) {
  const [held, setHeld] = useState<{ question: string; answer: Settled<T> } | null>(null);
  const shape = useRef(schema);
  shape.current = schema;
  const question = `${id} ${path}`;
  useEffect(() => {
    if (path === null) return;
    const cancel = new AbortController();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const load = async () => {
      const answer = await ask(id, path, shape.current, { signal: cancel.signal });
      if (cancel.signal.aborted) return;
      setHeld({ question, answer });
      timer = setTimeout(start, AGAIN_MS);
    };
    const start = () => void load().catch(() => {}); // only a cancelled question rejects
    start();
    return () => {
      cancel.abort();
      clearTimeout(timer);
    };
  }, [id, path, question]);
  const answer: Answer<T> = held?.question === question ? held.answer : { phase: 'loading' };
  const asked = path === null ? null : answer;
  useReportState(asked);
  return asked;
}
