import { expect, test, vi } from 'vitest';
import { adoptLand } from '../../../common/land/landTest';
import { packLand } from '../../../common/land/packedLand';
import type { PassageTask } from './computePassage';
import { computeIsochroneInWorker, type IsochroneWorkerRequest } from './isochroneWorkerPool';
import { weatherOf } from './passagesForTests';

const runningWorkers = new Set<TestWorker>();
/** Called when a worker gets a job, with the function that finishes it. */
let onJob: (finish: () => void) => void;

class TestWorker {
  onmessage: (event: { data: unknown }) => void = () => {};
  constructor() {
    runningWorkers.add(this);
  }
  postMessage(request: IsochroneWorkerRequest) {
    if (request.type !== 'compute') return;
    onJob(() => this.onmessage({ data: { type: 'result', id: request.id, result: null } }));
  }
  terminate = () => runningWorkers.delete(this);
}

test('idle workers end a minute after the last job, and the next job starts new ones', async () => {
  vi.stubGlobal('Worker', TestWorker);
  vi.stubGlobal('navigator', { hardwareConcurrency: 4 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  adoptLand({ coast: packLand([]), dangers: new Float32Array() });
  const routeFor = async (minutes: number) => {
    const started = new Promise<() => void>((resolve) => {
      onJob = resolve;
    });
    const passage = computeIsochroneInWorker(
      {} as PassageTask,
      weatherOf(() => null),
    );
    const finish = await started;
    vi.advanceTimersByTime(minutes * 60_000);
    expect(runningWorkers.size).toBeGreaterThan(0);
    finish();
    await passage;
  };
  await routeFor(0);
  vi.advanceTimersByTime(50_000);
  await routeFor(5);
  vi.advanceTimersByTime(59_000);
  expect(runningWorkers.size).toBeGreaterThan(0);
  vi.advanceTimersByTime(1000);
  expect(runningWorkers.size).toBe(0);
  await routeFor(0);
});
