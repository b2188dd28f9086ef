/** An async function backed by a long-lived worker, and the worker's side of it. */

import { messageOf } from '../../common/messageOf';

interface Call<Question> {
  id: number;
  question: Question;
}

interface Reply {
  id: number;
  answer?: unknown;
  failure?: string;
}

interface Waiting<Question> {
  call: Call<Question>;
  resolve(answer: never): void;
  reject(reason: Error): void;
}

/**
 * The worker starts with the first call. When it crashes, the pending calls reject with the reason, and the next call
 * starts another. A cancelled call terminates its worker; another one takes over what else was asked.
 */
export function callWorker<Question>(name: string, start: () => Worker) {
  const waiting = new Map<number, Waiting<Question>>();
  let worker: Worker | null = null;
  let lastId = 0;

  const started = () => {
    const fresh = start();
    fresh.onmessage = ({ data: { id, answer, failure } }: MessageEvent<Reply>) => {
      if (failure === undefined) waiting.get(id)?.resolve(answer as never);
      else waiting.get(id)?.reject(new Error(failure));
      waiting.delete(id);
    };
    fresh.onerror = ({ message }) => {
      fresh.terminate();
      worker = null;
      for (const { reject } of waiting.values()) reject(new Error(`${name}: ${message}`));
      waiting.clear();
    };
    return fresh;
  };

  const takeBack = (id: number, reason: Error) => {
    const taken = waiting.get(id);
    if (!taken) return;
    waiting.delete(id);
    taken.reject(reason);
    worker?.terminate();
    worker = waiting.size > 0 ? started() : null;
    for (const { call } of waiting.values()) worker?.postMessage(call);
  };

  return <Answer>(question: Question, signal?: AbortSignal): Promise<Answer> => {
    if (signal?.aborted) return Promise.reject(signal.reason);
    worker ??= started();
    const call: Call<Question> = { id: ++lastId, question };
    worker.postMessage(call);
    signal?.addEventListener('abort', () => takeBack(call.id, signal.reason), { once: true });
    return new Promise((resolve, reject) => waiting.set(call.id, { call, resolve, reject }));
  };
}

/** In the worker. `transfer` names what is handed over instead of copied. */
export function answerCalls<Question, Answer>(
  answerTo: (question: Question) => Answer | Promise<Answer>,
  transfer: (answer: Answer) => Transferable[] = () => [],
) {
  const send = (reply: Reply, handedOver: Transferable[] = []) =>
    postMessage(reply, { transfer: handedOver });
  addEventListener('message', async ({ data: { id, question } }: MessageEvent<Call<Question>>) => {
    try {
      const answer = await answerTo(question);
      send({ id, answer }, transfer(answer));
    } catch (error) {
      send({ id, failure: messageOf(error) });
    }
  });
}
