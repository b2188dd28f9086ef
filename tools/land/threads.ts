import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';

/** More would take over 6 GB of memory. */
const THREADS = Math.min(5, availableParallelism());

/**
 * Starts one of the project's programs in several threads, each of which gets the next job when it has answered the last one. Returns
 * the answers in the order of the jobs.
 */
export async function inThreads<Job, Answer>(
  program: string,
  jobs: readonly Job[],
  workerData?: unknown,
): Promise<Answer[]> {
  const answers: Answer[] = [];
  let next = 0;
  const runThread = () =>
    new Promise<void>((resolve, reject) => {
      const worker = new Worker('./tools/run.mjs', {
        argv: [program],
        workerData,
        resourceLimits: { maxYoungGenerationSizeMb: 128, maxOldGenerationSizeMb: 3000 },
      });
      let job = next++;
      const start = () => {
        if (job < jobs.length) worker.postMessage(jobs[job]);
        else worker.terminate().then(() => resolve(), reject);
      };
      worker.on('error', reject);
      worker.on('message', (answer: Answer) => {
        answers[job] = answer;
        job = next++;
        start();
      });
      start();
    });
  await Promise.all(Array.from({ length: Math.min(THREADS, jobs.length) }, runThread));
  return answers;
}
