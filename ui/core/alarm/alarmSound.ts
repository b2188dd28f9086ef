import { closeOutput, onGesture, openOutput } from './soundOutput';

/** One period of a sound, repeated until the alarm ends. */
export interface AlarmSound {
  /** From 0 to 1. */
  gain: number;
  /** Square waves one after the other; a pitch of 0 is a pause. */
  tones: readonly (readonly [hertz: number, ms: number])[];
}

interface Player {
  sound: AlarmSound;
  stop(): void;
}

const CHECK_MS = 500;
/** The sound starts after this time if no frame was drawn before: a hidden page draws none. */
const START_WITHIN_MS = 200;

/** The alarm that plays now. One for the whole program, which has one loudspeaker. */
let playing: Player | null = null;

/**
 * Replaces the sound that plays now; null ends it. It loops in the audio thread, so it continues while the page is busy or
 * hidden. Browsers block sound until the first user gesture: `onBlocked` is called with whether it is blocked, and each press
 * retries.
 */
export function playSound(sound: AlarmSound | null, onBlocked: (isBlocked: boolean) => void): void {
  if (sound === (playing?.sound ?? null)) return;
  playing?.stop();
  playing = null;
  onBlocked(false);
  if (!sound || !('AudioContext' in globalThis)) return;
  // Opening the audio device can block a busy computer for a second, so the alarm's message is drawn first.
  let stop: (() => void) | null = null;
  const player = { sound, stop: () => stop?.() };
  const start = () => {
    if (playing === player) stop ??= startSound(sound, onBlocked);
  };
  playing = player;
  requestAnimationFrame(() => setTimeout(start));
  setTimeout(start, START_WITHIN_MS);
}

/** Starts the loop and returns the function that stops it. */
function startSound(sound: AlarmSound, onBlocked: (isBlocked: boolean) => void): () => void {
  let output = openOutput();
  let source = startSource(output, sound, true);

  // Rejects when the alarm ends before the browser has allowed any sound. That is no fault.
  const resume = () => void output.resume().catch(() => {});
  const timer = setInterval(() => {
    if (output.state === 'closed') {
      output = openOutput();
      source = startSource(output, sound, true);
    }
    const isBlocked = output.state !== 'running';
    onBlocked(isBlocked);
    if (isBlocked) resume();
  }, CHECK_MS);
  const ignoreGestures = onGesture(resume);
  return () => {
    clearInterval(timer);
    ignoreGestures();
    source.stop();
    closeOutput(output);
  };
}

function startSource(output: AudioContext, sound: AlarmSound, loop: boolean): AudioBufferSourceNode {
  const samples = samplesOf(sound, output.sampleRate);
  const buffer = output.createBuffer(1, samples.length, output.sampleRate);
  buffer.copyToChannel(samples, 0);
  const source = new AudioBufferSourceNode(output, { buffer, loop });
  source.connect(output.destination);
  source.start();
  return source;
}

/** Plays one period of a sound without affecting alarms: for a notice that the user needn't confirm. */
export function playOnce(sound: AlarmSound): void {
  if (!('AudioContext' in globalThis)) return;
  const output = openOutput();
  startSource(output, sound, false).onended = () => closeOutput(output);
}

/** The samples of one period. */
export function samplesOf({ gain, tones }: AlarmSound, sampleRate: number): Float32Array<ArrayBuffer> {
  const lengths = tones.map(([, ms]) => Math.round((ms * sampleRate) / 1000));
  const samples = new Float32Array(lengths.reduce((sum, length) => sum + length, 0));
  let start = 0;
  tones.forEach(([hertz], tone) => {
    const length = lengths[tone] ?? 0;
    for (let i = 0; hertz > 0 && i < length; i++)
      samples[start + i] = (2 * i * hertz) % (2 * sampleRate) < sampleRate ? gain : -gain;
    start += length;
  });
  return samples;
}
