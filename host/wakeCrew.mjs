// Plain JavaScript, because the launcher needs it too.
import { spawn } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

const RINGING_MS = 30_000;

/** Without its window the program doesn't know the sailor's choice of language, so it uses the system's. */
const speaksFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');

/** @param {number} pauseMs */
function textFor(pauseMs) {
  const isLong = pauseMs >= 60_000;
  const time = isLong ? `${pauseMs / 60_000} min` : `${pauseMs / 1000} s`;
  return speaksFrench
    ? `Brivanta s’est arrêté : aucune veille en cours. Redémarrage dans ${time}.`
    : `Brivanta has stopped: no watch is being kept. It restarts in ${time}.`;
}

/**
 * Alerts the crew that the watch is interrupted, while there is no window to do it: a system notification, and an alarm sound
 * from the first player that works. Returns the function that ends the sound.
 * @param {number} pauseMs until the program tries again
 */
export function wakeCrew(pauseMs) {
  const text = textFor(pauseMs);
  console.error(`[main] ${text}`);
  const stopped = new AbortController();
  notify(text);
  ring(stopped.signal).catch(() => process.stderr.write('\x07')); // last resort: the terminal's bell
  const limit = setTimeout(() => stopped.abort(), RINGING_MS);
  return () => {
    clearTimeout(limit);
    stopped.abort();
  };
}

/** @param {string} text */
function notify(text) {
  if (process.platform === 'linux') void run('notify-send', ['--urgency=critical', 'Brivanta', text]);
  else if (process.platform === 'darwin')
    void run('osascript', ['-e', `display notification "${text}" with title "Brivanta"`]);
  else if (process.platform === 'win32') void run('msg', ['*', text]);
}

const FILE = 'alarm.wav';
/** Programs that play the sound file, the likeliest first. They run in its folder. */
const PLAYERS = {
  linux: [
    ['pw-play', FILE],
    ['paplay', FILE],
    ['aplay', '-q', FILE],
    ['ffplay', '-nodisp', '-autoexit', FILE],
  ],
  darwin: [['afplay', FILE]],
  win32: [
    ['powershell', '-NoProfile', '-Command', `(New-Object Media.SoundPlayer "$PWD\\${FILE}").PlaySync()`],
  ],
};
const SILENCE_MS = 500;

/**
 * Repeats the alarm sound until the signal is aborted. Rejects when no player works.
 * @param {AbortSignal} signal
 */
async function ring(signal) {
  const folder = await mkdtemp(join(tmpdir(), 'brivanta-alarm-'));
  try {
    await writeFile(join(folder, FILE), alarmSound());
    for (const [program, ...args] of PLAYERS[process.platform] ?? []) {
      while (await run(program, args, { cwd: folder, signal })) await pause(SILENCE_MS);
      if (signal.aborted) return;
    }
    throw new Error('No program could play the alarm sound');
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

/**
 * Runs a program. Resolves with whether it ended with code 0.
 * @param {string} program
 * @param {string[]} args
 * @param {import('node:child_process').SpawnOptions} [options]
 * @returns {Promise<boolean>}
 */
function run(program, args, options) {
  return new Promise((resolve) => {
    const child = spawn(program, args, { ...options, stdio: 'ignore', windowsHide: true });
    child.on('error', () => resolve(false));
    child.on('exit', (code) => resolve(code === 0));
  });
}

const SAMPLE_RATE = 8000;
const SECONDS = 2;
const HEADER_BYTES = 44;

/** The alarm as a WAV file: two alternating tones, 8-bit mono. */
function alarmSound() {
  const length = SAMPLE_RATE * SECONDS;
  const file = Buffer.alloc(HEADER_BYTES + length);
  file.write('RIFF', 0);
  file.writeUInt32LE(HEADER_BYTES - 8 + length, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(SAMPLE_RATE, 24);
  file.writeUInt32LE(SAMPLE_RATE, 28);
  file.writeUInt16LE(1, 32);
  file.writeUInt16LE(8, 34);
  file.write('data', 36);
  file.writeUInt32LE(length, 40);
  for (let i = 0; i < length; i++) {
    const hertz = Math.floor((4 * i) / SAMPLE_RATE) % 2 ? 1000 : 700;
    file[HEADER_BYTES + i] = 128 + 100 * Math.sign(Math.sin((2 * Math.PI * hertz * i) / SAMPLE_RATE));
  }
  return file;
}
