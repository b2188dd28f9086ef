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
/** A hidden page is never drawn. */
const DRAWN_WITHIN_MS = 200;

let playing: Player | null = null;

/**
 * Sounds in place of what sounds now. It repeats by itself, so it goes on while the page is busy or hidden. A browser
 * that holds it back until the first press is asked again at every press; `tell` hears whether it does.
 */
export function playSound(sound: AlarmSound | null, tell: (needsPress: boolean) => void): void {
  if (sound === (playing?.sound ?? null)) return;
  playing?.stop();
  playing = null;
  tell(false);
  if (!sound || !('AudioContext' in globalThis)) return;
  // To open the loudspeaker can block a busy computer for a second: whatever shows the alarm is drawn before.
  let stop: (() => void) | null = null;
  const player = { sound, stop: () => stop?.() };
  const start = () => {
    if (playing === player) stop ??= startSound(sound, tell);
  };
  playing = player;
  requestAnimationFrame(() => setTimeout(start));
  setTimeout(start, DRAWN_WITHIN_MS);
}

function startSound(sound: AlarmSound, tell: (needsPress: boolean) => void): () => void {
  const output = new AudioContext();
  startSource(output, sound, true);

  const wake = () => void output.resume();
  const check = setInterval(() => {
    const isHeldBack = output.state !== 'running';
    tell(isHeldBack);
    if (isHeldBack) wake();
  }, CHECK_MS);
  const presses = ['pointerup', 'click', 'keydown'];
  for (const event of presses) addEventListener(event, wake, true);
  return () => {
    clearInterval(check);
    for (const event of presses) removeEventListener(event, wake, true);
    void output.close();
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

/** One period, for what needs no answer. An alarm sounds on beside it. */
export function playOnce(sound: AlarmSound): void {
  if (!('AudioContext' in globalThis)) return;
  const output = new AudioContext();
  startSource(output, sound, false).onended = () => void output.close();
}

export function samplesOf({ gain, tones }: AlarmSound, sampleRate: number): Float32Array<ArrayBuffer> {
  const lengths = tones.map(([, ms]) => Math.round((ms * sampleRate) / 1000));
  const samples = new Float32Array(lengths.reduce((sum, length) => sum + length, 0));
  let from = 0;
  tones.forEach(([hertz], tone) => {
    const length = lengths[tone] ?? 0;
    for (let i = 0; hertz > 0 && i < length; i++)
      samples[from + i] = (2 * i * hertz) % (2 * sampleRate) < sampleRate ? gain : -gain;
    from += length;
  });
  return samples;
}
