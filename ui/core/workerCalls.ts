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

interface PendingCall<Question> {
  call: Call<Question>;
  resolve(answer: never): void;
  reject(reason: Error): void;
}

/**
 * Returns an async function that a worker runs. The worker starts with the first call and stays. When it crashes, the
 * pending calls reject, and the next call starts another. To cancel a call its worker is terminated: a new one repeats
 * the other pending calls. `name` stands in error messages.
 */
export function callWorker<Question>(name: string, createWorker: () => Worker) {
  const pending = new Map<number, PendingCall<Question>>();
  let worker: Worker | null = null;
  let lastId = 0;

  const startWorker = () => {
    const newWorker = createWorker();
    newWorker.onmessage = ({ data: { id, answer, failure } }: MessageEvent<Reply>) => {
      if (failure === undefined) pending.get(id)?.resolve(answer as never);
      else pending.get(id)?.reject(new Error(failure));
      pending.delete(id);
    };
    newWorker.onerror = ({ message }) => {
      newWorker.terminate();
      worker = null;
      for (const { reject } of pending.values()) reject(new Error(`${name}: ${message}`));
      pending.clear();
    };
    return newWorker;
  };

  const cancel = (id: number, reason: Error) => {
    const cancelled = pending.get(id);
    if (!cancelled) return;
    pending.delete(id);
    cancelled.reject(reason);
    worker?.terminate();
    worker = pending.size > 0 ? startWorker() : null;
    for (const { call } of pending.values()) worker?.postMessage(call);
  };

  return <Answer>(question: Question, signal?: AbortSignal): Promise<Answer> => {
    if (signal?.aborted) return Promise.reject(signal.reason);
    worker ??= startWorker();
    const call: Call<Question> = { id: ++lastId, question };
    worker.postMessage(call);
    signal?.addEventListener('abort', () => cancel(call.id, signal.reason), { once: true });
    return new Promise((resolve, reject) => pending.set(call.id, { call, resolve, reject }));
  };
}

/**
 * The worker's side of `callWorker`: answers each call with `answerTo`. `transfer` lists the buffers of an answer that
 * are transferred instead of copied.
 */
export function answerCalls<Question, Answer>(
  answerTo: (question: Question) => Answer | Promise<Answer>,
  transfer: (answer: Answer) => Transferable[] = () => [],
) {
  const send = (reply: Reply, buffers: Transferable[] = []) => postMessage(reply, { transfer: buffers });
  addEventListener('message', async ({ data: { id, question } }: MessageEvent<Call<Question>>) => {
    try {
      const answer = await answerTo(question);
      send({ id, answer }, transfer(answer));
    } catch (error) {
      send({ id, failure: messageOf(error) });
    }
  });
}
