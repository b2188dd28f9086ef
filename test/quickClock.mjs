/**
 * A simulated clock that runs faster than the real one, to test a day at sea in minutes.
 * @typedef {object} QuickClock
 * @property {number} realMs Real time at which it showed `shownMs`.
 * @property {number} shownMs
 * @property {number} rate Its speed: 30 means 30 times as fast.
 */

/**
 * The simulated time now.
 * @param {QuickClock} clock
 */
export const quickNow = ({ realMs, shownMs, rate }) => Math.round(shownMs + (Date.now() - realMs) * rate);

/**
 * Replaces the clock and the timers of a page, its worker for the boat's stream, or a Node process. The function must not use
 * anything else from this file, because Playwright sends it to the page as text.
 * @param {QuickClock} clock
 */
export function quicken({ realMs, shownMs, rate }) {
  const { Date: RealDate, setTimeout: later, setInterval: again } = globalThis;
  const sinceStart = performance.now.bind(performance);
  let leapMs = 0;
  const now = () => Math.round(shownMs + leapMs + (RealDate.now() - realMs) * rate);
  /** Simulates a computer that slept: the clock has moved on, the timers haven't. */
  const leaps = globalThis.self && new BroadcastChannel('quick-clock');
  const sleep = (/** @type {number} */ ms) => {
    leapMs += ms;
    leaps?.postMessage(ms);
  };
  leaps?.addEventListener('message', ({ data }) => {
    leapMs += data;
  });
  const QuickDate = new Proxy(RealDate, {
    construct: (target, args, newTarget) =>
      Reflect.construct(target, args.length ? args : [now()], newTarget),
    get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
  });
  /** Returns `setTimeout` or `setInterval` at the simulated speed. @param {any} start */
  const quick = (start) =>
    Object.defineProperties(
      (/** @type {Function} */ run, ms = 0, /** @type {unknown[]} */ ...rest) =>
        start(run, ms / rate, ...rest),
      Object.getOwnPropertyDescriptors(start),
    );
  Object.assign(globalThis, { Date: QuickDate, setTimeout: quick(later), setInterval: quick(again), sleep });
  performance.now = () => sinceStart() * rate;

  // The stream's worker comes from a blob. It notes when each reading arrives, so it needs the same clock.
  const { Worker: RealWorker } = globalThis;
  if (!globalThis.document || !RealWorker) return;
  globalThis.Worker = class extends RealWorker {
    /** @param {string | URL} url @param {WorkerOptions} [options] */
    constructor(url, options) {
      const load =
        options?.type === 'module'
          ? `import ${JSON.stringify(url)};`
          : `importScripts(${JSON.stringify(url)});`;
      const code = `(${quicken})(${JSON.stringify({ realMs, shownMs, rate })});${load}`;
      const isBlob = String(url).startsWith('blob:');
      super(isBlob ? URL.createObjectURL(new Blob([code], { type: 'text/javascript' })) : url, options);
    }
  };
}

// For a Node process: `node --import quickClock.mjs`. SIGUSR2 simulates that the computer slept for an hour.
const settings = globalThis.process?.env.QUICK_CLOCK;
if (settings) {
  quicken(JSON.parse(settings));
  process.on('SIGUSR2', () => Object(globalThis).sleep(3_600_000));
}
