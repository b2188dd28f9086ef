/*
 * Checks what `callWorker` does with the remaining calls when one of them is cancelled. The fake
 * worker records calls and stays silent until told to respond, so both calls are still pending
 * when the abort comes.
 */
import { expect, test } from 'vitest';
import { callWorker } from './workerCalls';

/** A stand-in for a worker that responds only when `respondToAll` is called. */
class SlowWorker {
  static readonly instances: SlowWorker[] = [];
  readonly calls: { id: number; input: string }[] = [];
  isTerminated = false;
  onmessage: (event: { data: unknown }) => void = () => {};
  constructor() {
    SlowWorker.instances.push(this);
  }
  postMessage = (call: { id: number; input: string }) => this.calls.push(call);
  terminate = () => {
    this.isTerminated = true;
  };
  respondToAll() {
    for (const { id, input } of this.calls) this.onmessage({ data: { id, result: `${input}!` } });
  }
}

test('a cancelled call terminates its worker, and a new worker runs the other calls', async () => {
  const ask = callWorker<string>('Slow', () => new SlowWorker() as unknown as Worker);
  const cancel = new AbortController();
  const cancelledCall = ask('long', cancel.signal);
  const otherCall = ask('short');
  cancel.abort(new Error('enough'));
  await expect(cancelledCall).rejects.toThrow('enough');
  // Instances are listed in order of creation. The second has received only "short": the pending
  // call was posted again, the cancelled one was not.
  const [first, second] = SlowWorker.instances;
  expect(first?.isTerminated).toBe(true);
  expect(second?.calls.map(({ input }) => input)).toEqual(['short']);
  // The first worker never responded, so this result can only come from its replacement.
  second?.respondToAll();
  expect(await otherCall).toBe('short!');
});
