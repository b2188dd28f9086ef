import { expect, test } from 'vitest';
import { callWorker } from './workerCalls';

/** A stand-in for a worker that answers only when `answerAll` is called. */
class SlowWorker {
  static readonly instances: SlowWorker[] = [];
  readonly calls: { id: number; question: string }[] = [];
  isTerminated = false;
  onmessage: (event: { data: unknown }) => void = () => {};
  constructor() {
    SlowWorker.instances.push(this);
  }
  postMessage = (call: { id: number; question: string }) => this.calls.push(call);
  terminate = () => {
    this.isTerminated = true;
  };
  answerAll() {
    for (const { id, question } of this.calls) this.onmessage({ data: { id, answer: `${question}!` } });
  }
}

test('a cancelled call terminates its worker, and a new worker answers the other calls', async () => {
  const ask = callWorker<string>('Slow', () => new SlowWorker() as unknown as Worker);
  const cancel = new AbortController();
  const cancelledCall = ask('long', cancel.signal);
  const otherCall = ask('short');
  cancel.abort(new Error('enough'));
  await expect(cancelledCall).rejects.toThrow('enough');
  const [first, second] = SlowWorker.instances;
  expect(first?.isTerminated).toBe(true);
  expect(second?.calls.map(({ question }) => question)).toEqual(['short']);
  second?.answerAll();
  expect(await otherCall).toBe('short!');
});
