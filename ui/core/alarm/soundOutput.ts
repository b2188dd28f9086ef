import { create } from 'zustand';
import { onChangeOf } from '../kit/reportFaults';
import { desktopBridge } from '../net/desktopBridge';
import { firstActiveWatch, useActiveWatches } from '../session/activeWatches';

/**
 * The page's audio context. Browsers let a page begin to sound only within a press, and an alarm can't wait for one. So each
 * press resumes the context and suspends it again: afterwards it may sound at any time, even hours later. Another context may
 * not. The desktop program's window sounds without a press, and opens a context for each alarm.
 */
interface Output {
  context: AudioContext;
  /** How many sounds use it now. */
  sounds: number;
  /** Whether it has ever sounded. */
  hasSounded: boolean;
  /** Whether it doesn't sound any more, for instance after a telephone call. The next press replaces it. */
  isBroken: boolean;
}
let output: Output | null = null;
/** Number of the last call of `tryOutput`. */
let lastTrial = 0;
/** When the context was last known to sound, in monotonic milliseconds. */
let provenMs = Number.NEGATIVE_INFINITY;

/** Whether the browser would mute an alarm now. Unknown, and therefore false, until a watch or a press has tried it. */
export const useSoundOutput = create<{ isBlocked: boolean }>()(() => ({ isBlocked: false }));

const ANSWER_MS = 1000;
/** For this time after a successful press no other one tries the context: typing needn't switch the loudspeaker on and off. */
const PROVEN_FOR_MS = 10_000;
const GESTURES = ['pointerup', 'touchend', 'click', 'keydown'];

/** Calls `listener` within each press or key, also if a view stops the event. Returns the unsubscribe function. */
export function onGesture(listener: () => void): () => void {
  for (const event of GESTURES) addEventListener(event, listener, true);
  return () => {
    for (const event of GESTURES) removeEventListener(event, listener, true);
  };
}

/** Sets whether an iPhone's silent switch mutes the page and its user's music goes on, or the other way round. */
function setAudioSession(type: 'auto' | 'playback') {
  const { audioSession } = navigator as { audioSession?: { type: string } };
  if (audioSession) audioSession.type = type;
}

function outputInUse(): Output {
  if (!output || output.context.state === 'closed')
    output = { context: new AudioContext(), sounds: 0, hasSounded: false, isBroken: false };
  return output;
}

/**
 * Returns an audio context for one sound, already resumed if the browser allows it. `closeOutput` gives it back. If its state
 * becomes "closed", it was replaced: a sound that lasts has to open another one.
 */
export function openOutput(): AudioContext {
  if (desktopBridge()) return new AudioContext();
  const used = outputInUse();
  used.sounds++;
  setAudioSession('playback');
  void tryOutput(false);
  return used.context;
}

const close = (context: AudioContext) => void context.close().catch(() => {}); // it may be closed already

export function closeOutput(context: AudioContext): void {
  if (context === output?.context) {
    output.sounds--;
    rest(output);
  } else close(context);
}

/** Suspends the context while nothing sounds, which saves the battery. */
function rest({ context, sounds }: Output) {
  if (sounds > 0) return;
  void context.suspend().catch(() => {});
  setAudioSession('auto');
}

/**
 * Finds out whether the context can sound. Within a press this also allows it to, unless a telephone call or the like has broken
 * the context: then the next press gets a new one.
 */
async function tryOutput(isPressed: boolean) {
  const trial = ++lastTrial;
  if (isPressed && output?.isBroken && output.context.state !== 'running') {
    close(output.context);
    output = null;
  }
  const tried = outputInUse();
  const setBlocked = (isBlocked: boolean) => {
    if (trial !== lastTrial) return; // a press has several events
    tried.isBroken = isBlocked && (isPressed || tried.hasSounded);
    tried.hasSounded ||= !isBlocked;
    provenMs = isBlocked ? Number.NEGATIVE_INFINITY : performance.now();
    useSoundOutput.setState({ isBlocked });
    if (!isBlocked) rest(tried);
  };
  const timer = setTimeout(setBlocked, ANSWER_MS, true);
  // A browser that blocks sound leaves the request pending, or rejects it when the context is closed.
  await tried.context.resume().catch(() => {});
  clearTimeout(timer);
  setBlocked(tried.context.state !== 'running');
}

/**
 * Opening the context can take a second on a busy computer. So it is opened soon after the start, not within the first press,
 * which may be on MOB.
 */
const OPEN_AFTER_MS = 3000;

/**
 * Keeps the page able to sound an alarm, and finds out whether it is: at the start of a watch, and when the page is looked at
 * again. Returns the clean-up.
 */
export function keepSoundAllowed(): () => void {
  if (desktopBridge() || !('AudioContext' in globalThis)) return () => {};
  const tryForWatch = () => {
    const isHidden = globalThis.document?.visibilityState === 'hidden';
    if (output && !isHidden && firstActiveWatch(useActiveWatches.getState())) void tryOutput(false);
  };
  const timer = setTimeout(() => {
    rest(outputInUse()); // where a page may sound without a press, the context runs as soon as it is there
    tryForWatch();
  }, OPEN_AFTER_MS);
  const onPress = () => {
    if (performance.now() - provenMs > PROVEN_FOR_MS) void tryOutput(true);
  };
  const cleanUps = [onGesture(onPress), onChangeOf(useActiveWatches, tryForWatch)];
  addEventListener('visibilitychange', tryForWatch);
  return () => {
    clearTimeout(timer);
    removeEventListener('visibilitychange', tryForWatch);
    for (const cleanUp of cleanUps) cleanUp();
  };
}
