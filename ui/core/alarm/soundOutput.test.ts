/*
 * Plays through the life of a page on fake time: its audio context opens, the user presses, a
 * watch or an alarm begins, and a telephone call breaks the sound. Presses are events on `page`,
 * which receives the listeners meant for the window, and `isPressed` tells the fake contexts
 * whether a resume happens within one. Modules are imported afresh for each test, but `contexts`
 * keeps the entries of earlier tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let isPressed = false;
const contexts: FakeContext[] = [];

/** Follows Safari's rule: a context may run once it was resumed within a press, and never again after a telephone call. */
class FakeContext {
  state = 'suspended';
  isAllowed = false;
  isBroken = false;
  constructor() {
    contexts.push(this);
  }
  resume() {
    // Permission sticks once given, so a later resume outside a press succeeds too.
    this.isAllowed ||= isPressed;
    // A blocked request never settles, so `tryOutput` has to reach its verdict through its timer
    // of 1000 ms.
    if (!this.isAllowed || this.isBroken) return new Promise(() => {});
    this.state = 'running';
    return Promise.resolve();
  }
  async suspend() {
    this.state = 'suspended';
  }
  async close() {
    if (this.state === 'closed') throw new Error('closed already');
    this.state = 'closed';
  }
  sampleRate = 8000;
  sources = 0;
  createBuffer = () => ({ copyToChannel() {} });
}

class FakeSource {
  output: FakeContext;
  constructor(output: FakeContext) {
    this.output = output;
  }
  connect() {}
  start() {
    this.output.sources++;
  }
  stop() {
    this.output.sources--;
  }
}

let output: typeof import('./soundOutput');
const page = new EventTarget();
const audioSession = { type: 'auto' };
const press = async () => {
  isPressed = true;
  // Both events start a trial, and only the later one may report its result.
  for (const event of ['pointerup', 'click']) page.dispatchEvent(new Event(event));
  isPressed = false;
  // Outlasts the 1000 ms that a trial waits for an answer.
  await vi.advanceTimersByTimeAsync(2000);
};
const isBlocked = () => output.useSoundOutput.getState().isBlocked;

beforeEach(async () => {
  vi.resetModules();
  vi.useFakeTimers();
  vi.stubGlobal('AudioContext', FakeContext);
  vi.stubGlobal('AudioBufferSourceNode', FakeSource);
  vi.stubGlobal('requestAnimationFrame', setTimeout);
  vi.stubGlobal('navigator', { audioSession });
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  output = await import('./soundOutput');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('where a page may sound without a press, its context still rests until an alarm: a running one costs power', async () => {
  const end = output.keepSoundAllowed();
  // Swapping the class after the call is early enough, because the context is opened only after
  // 3000 ms.
  vi.stubGlobal(
    'AudioContext',
    class extends FakeContext {
      override state = 'running';
    },
  );
  await vi.advanceTimersByTimeAsync(5000);
  expect(contexts.at(-1)?.state).toBe('suspended');
  end();
});

test('a watch learns that its alarm would be mute; after one press it may sound at any time, and after a call with the next', async () => {
  // Imported after the reset in `beforeEach`, so that this is the same store that `soundOutput`
  // listens to.
  const { setActiveWatch } = await import('../session/activeWatches');
  const end = output.keepSoundAllowed();
  await vi.advanceTimersByTimeAsync(5000);
  expect(isBlocked()).toBe(false); // no watch is on
  setActiveWatch('anchor', ['Anchor', 'Mouillage']);
  await vi.advanceTimersByTimeAsync(2000);
  expect(isBlocked()).toBe(true);
  await press();
  expect(isBlocked()).toBe(false);

  // The hour also outlasts the ten seconds during which a successful press spares the next one a
  // trial; otherwise the press after the call would test nothing.
  await vi.advanceTimersByTimeAsync(3_600_000);
  const alarm = output.openOutput();
  expect(alarm.state).toBe('running');
  expect(audioSession.type).toBe('playback'); // else an iPhone's silent switch mutes it
  output.closeOutput(alarm);
  expect(alarm.state).toBe('suspended');

  for (const context of contexts) context.isBroken = true;
  // This press only discovers that the context is broken, after a second without an answer; the
  // next press replaces it.
  await press();
  expect(isBlocked()).toBe(true);
  await press();
  expect(isBlocked()).toBe(false);
  expect(output.openOutput().state).toBe('running');
  end();
});

test('an alarm that begins after a telephone call has ended the page’s sound is heard from the first press on', async () => {
  const { playSound } = await import('./alarmSound');
  const end = output.keepSoundAllowed();
  await press();
  for (const context of contexts) context.isBroken = true;

  const onBlocked = vi.fn();
  playSound({ gain: 1, tones: [[880, 200]] }, onBlocked);
  await vi.advanceTimersByTimeAsync(3000);
  expect(onBlocked).toHaveBeenLastCalledWith(true);
  // One press is enough here, because the alarm's own attempt has already marked the context as
  // broken. The press closes it and opens another, and the sound's check every 500 ms finds the
  // closed state and starts the loop on the new one.
  await press();
  expect(onBlocked).toHaveBeenLastCalledWith(false);
  const heard = () => contexts.filter(({ state, sources }) => state === 'running' && sources > 0);
  // The closed context still counts its old source, so the state must be compared as well.
  expect(heard()).toHaveLength(1);
  playSound(null, onBlocked);
  expect(heard()).toHaveLength(0);
  end();
});

test('when the page is looked at again, a watch asks for a press if a call has ended the page’s sound meanwhile', async () => {
  const { setActiveWatch } = await import('../session/activeWatches');
  const end = output.keepSoundAllowed();
  await press();
  setActiveWatch('anchor', ['Anchor', 'Mouillage']);
  await vi.advanceTimersByTimeAsync(60_000);
  for (const context of contexts) context.isBroken = true;
  // Returning to the page triggers a trial without a press. It fails, and since the context has
  // sounded before, it counts as broken and the next press replaces it.
  page.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(2000);
  expect(isBlocked()).toBe(true);
  await press();
  expect(isBlocked()).toBe(false);
  end();
});
