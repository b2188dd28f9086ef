/** Questions to a worker that stays, as one async function, and the worker's side of it. */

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

/**
 * The worker starts with the first question. When it breaks down, whoever waits hears why, and the next question
 * starts another.
 */
export function callWorker<Question>(name: string, start: () => Worker) {
  const waiting = new Map<number, { resolve(answer: never): void; reject(reason: Error): void }>();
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

  return <Answer>(question: Question): Promise<Answer> => {
    worker ??= started();
    const call: Call<Question> = { id: ++lastId, question };
    worker.postMessage(call);
    return new Promise((resolve, reject) => waiting.set(call.id, { resolve, reject }));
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
