import { expect, test, vi } from 'vitest';
import type { LandMask } from '../../../common/land/landMask';
import { adoptLand } from '../../../common/land/landTest';
import type { PassageTask } from './computePassage';
import { computeIsochroneInWorker, type IsochroneWorkerRequest } from './isochroneWorkerPool';
import { weatherOf } from './passagesForTests';

const running = new Set<TestWorker>();
let onAsked: (answer: () => void) => void;

class TestWorker {
  onmessage: (event: { data: unknown }) => void = () => {};
  constructor() {
    running.add(this);
  }
  postMessage(request: IsochroneWorkerRequest) {
    if (request.type !== 'compute') return;
    onAsked(() => this.onmessage({ data: { type: 'result', id: request.id, result: null } }));
  }
  terminate = () => running.delete(this);
}

test('the workers end a minute after their last passage, and the next one gets new ones', async () => {
  vi.stubGlobal('Worker', TestWorker);
  vi.stubGlobal('navigator', { hardwareConcurrency: 4 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  adoptLand({} as LandMask);
  const route = async (minutes: number) => {
    const asked = new Promise<() => void>((resolve) => {
      onAsked = resolve;
    });
    const passage = computeIsochroneInWorker(
      {} as PassageTask,
      weatherOf(() => null),
    );
    const answer = await asked;
    vi.advanceTimersByTime(minutes * 60_000);
    expect(running.size).toBeGreaterThan(0);
    answer();
    await passage;
  };
  await route(0);
  vi.advanceTimersByTime(50_000);
  await route(5);
  vi.advanceTimersByTime(59_000);
  expect(running.size).toBeGreaterThan(0);
  vi.advanceTimersByTime(1000);
  expect(running.size).toBe(0);
  await route(0);
});
