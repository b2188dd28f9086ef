/**
 * @typedef {object} QuickClock
 * @property {number} realMs By the computer's own clock, when the quick one showed `shownMs`.
 * @property {number} shownMs
 * @property {number} rate How many times as fast it goes.
 */

/** @param {QuickClock} clock */
export const quickNow = ({ realMs, shownMs, rate }) => Math.round(shownMs + (Date.now() - realMs) * rate);

/**
 * Lets a whole program live by a quick clock, its timers included. It must know nothing of this file, because a page gets
 * it as text.
 * @param {QuickClock} clock
 */
export function quicken({ realMs, shownMs, rate }) {
  const { Date: RealDate, setTimeout: later, setInterval: again } = globalThis;
  const sinceStart = performance.now.bind(performance);
  let leapMs = 0;
  const now = () => Math.round(shownMs + leapMs + (RealDate.now() - realMs) * rate);
  /** A sleeping computer's clock goes on, its timers don't. */
  const sleep = (/** @type {number} */ ms) => {
    leapMs += ms;
  };
  const QuickDate = new Proxy(RealDate, {
    construct: (target, args, made) => Reflect.construct(target, args.length ? args : [now()], made),
    get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
  });
  /** @param {any} start */
  const quick = (start) =>
    Object.defineProperties(
      (/** @type {Function} */ run, ms = 0, /** @type {unknown[]} */ ...rest) =>
        start(run, ms / rate, ...rest),
      Object.getOwnPropertyDescriptors(start),
    );
  Object.assign(globalThis, { Date: QuickDate, setTimeout: quick(later), setInterval: quick(again), sleep });
  performance.now = () => sinceStart() * rate;
}

const given = globalThis.process?.env.QUICK_CLOCK;
if (given) {
  quicken(JSON.parse(given));
  process.on('SIGUSR2', () => Object(globalThis).sleep(3_600_000));
}
