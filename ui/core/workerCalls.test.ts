import { expect, test } from 'vitest';
import { callWorker } from './workerCalls';

/** Answers a question when it is told to. */
class SlowWorker {
  static readonly all: SlowWorker[] = [];
  readonly asked: { id: number; question: string }[] = [];
  isEnded = false;
  onmessage: (event: { data: unknown }) => void = () => {};
  constructor() {
    SlowWorker.all.push(this);
  }
  postMessage = (call: { id: number; question: string }) => this.asked.push(call);
  terminate = () => {
    this.isEnded = true;
  };
  answerAll() {
    for (const { id, question } of this.asked) this.onmessage({ data: { id, answer: `${question}!` } });
  }
}

test('a question that is taken back ends the work on it, and the others are answered all the same', async () => {
  const ask = callWorker<string>('Slow', () => new SlowWorker() as unknown as Worker);
  const cancel = new AbortController();
  const taken = ask('long', cancel.signal);
  const other = ask('short');
  cancel.abort(new Error('enough'));
  await expect(taken).rejects.toThrow('enough');
  const [first, second] = SlowWorker.all;
  expect(first?.isEnded).toBe(true);
  expect(second?.asked.map(({ question }) => question)).toEqual(['short']);
  second?.answerAll();
  expect(await other).toBe('short!');
});
