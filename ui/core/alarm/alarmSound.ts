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

/** The browser needs a moment to open the loudspeaker even where it may. */
const OPENS_WITHIN_MS = 500;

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
  if (sound && 'AudioContext' in globalThis) playing = startPlayer(sound, tell);
}

function startPlayer(sound: AlarmSound, tell: (needsPress: boolean) => void): Player {
  const output = new AudioContext();
  const samples = samplesOf(sound, output.sampleRate);
  const buffer = output.createBuffer(1, samples.length, output.sampleRate);
  buffer.copyToChannel(samples, 0);
  const source = new AudioBufferSourceNode(output, { buffer, loop: true });
  source.connect(output.destination);
  source.start();

  const isHeldBack = () => output.state !== 'running';
  const press = () => isHeldBack() && void output.resume();
  const timer = setTimeout(() => tell(isHeldBack()), OPENS_WITHIN_MS);
  output.onstatechange = () => !isHeldBack() && tell(false);
  const presses = ['pointerup', 'click', 'keydown'];
  for (const event of presses) addEventListener(event, press, true);
  return {
    sound,
    stop() {
      clearTimeout(timer);
      for (const event of presses) removeEventListener(event, press, true);
      output.onstatechange = null;
      void output.close();
    },
  };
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
