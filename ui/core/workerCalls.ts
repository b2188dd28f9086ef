import { messageOf } from '../../common/messageOf';

interface Call<Input> {
  id: number;
  input: Input;
}

interface Reply {
  id: number;
  result?: unknown;
  failure?: string;
}

interface PendingCall<Input> {
  call: Call<Input>;
  resolve(result: never): void;
  reject(reason: Error): void;
}

/**
 * Returns an async function that a worker runs. The worker starts with the first call and is kept for later ones. When it
 * crashes, the pending calls reject, and the next call starts another. To cancel a call its worker is terminated: a new one
 * repeats the other pending calls. `name` is used in error messages.
 */
export function callWorker<Input>(name: string, createWorker: () => Worker) {
  const pending = new Map<number, PendingCall<Input>>();
  let worker: Worker | null = null;
  let lastId = 0;

  const startWorker = () => {
    const newWorker = createWorker();
    newWorker.onmessage = ({ data: { id, result, failure } }: MessageEvent<Reply>) => {
      if (failure === undefined) pending.get(id)?.resolve(result as never);
      else pending.get(id)?.reject(new Error(failure));
      pending.delete(id);
    };
    newWorker.onerror = ({ message }) => {
      newWorker.terminate();
      worker = null;
      if (message === undefined) void import('./net/programUpdate').then(({ offerUpdate }) => offerUpdate());
      const reason = message ?? 'its program file could not be loaded';
      for (const { reject } of pending.values()) reject(new Error(`${name}: ${reason}`));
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

  return <Result>(input: Input, signal?: AbortSignal): Promise<Result> => {
    if (signal?.aborted) return Promise.reject(signal.reason);
    worker ??= startWorker();
    const call: Call<Input> = { id: ++lastId, input };
    worker.postMessage(call);
    signal?.addEventListener('abort', () => cancel(call.id, signal.reason), { once: true });
    return new Promise((resolve, reject) => pending.set(call.id, { call, resolve, reject }));
  };
}

/**
 * The worker's side of `callWorker`: runs `compute` for each call and sends back the result. `transfer` lists the buffers of a
 * result that are transferred instead of copied.
 */
export function serveCalls<Input, Result>(
  compute: (input: Input) => Result | Promise<Result>,
  transfer: (result: Result) => Transferable[] = () => [],
) {
  const send = (reply: Reply, buffers: Transferable[] = []) => postMessage(reply, { transfer: buffers });
  addEventListener('message', async ({ data: { id, input } }: MessageEvent<Call<Input>>) => {
    try {
      const result = await compute(input);
      send({ id, result }, transfer(result));
    } catch (error) {
      send({ id, failure: messageOf(error) });
    }
  });
}
