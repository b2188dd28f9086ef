// Plain JavaScript, because the launcher needs it too.
import { spawn } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

const RINGING_MS = 30_000;

/** The window is gone, so this speaks the system's language. */
const speaksFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');

/** @param {number} pauseMs */
function textFor(pauseMs) {
  const isLong = pauseMs >= 60_000;
  const time = isLong ? `${pauseMs / 60_000} min` : `${pauseMs / 1000} s`;
  return speaksFrench
    ? `Brivanta s’est arrêté : plus personne ne veille. Nouvel essai dans ${time}.`
    : `Brivanta has ended: nobody keeps watch. It tries again in ${time}.`;
}

/**
 * Wakes whoever relies on a watch while the program has no window to do it: a notification of the system, and a sound by
 * whatever can play one here. Returns what ends the sound.
 * @param {number} pauseMs until the program tries again
 */
export function wakeCrew(pauseMs) {
  const text = textFor(pauseMs);
  console.error(`[main] ${text}`);
  const ended = new AbortController();
  notify(text);
  ring(ended.signal).catch(() => process.stderr.write('\x07')); // the terminal's bell is all that is left
  const limit = setTimeout(() => ended.abort(), RINGING_MS);
  return () => {
    clearTimeout(limit);
    ended.abort();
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

/** @param {AbortSignal} signal */
async function ring(signal) {
  const folder = await mkdtemp(join(tmpdir(), 'brivanta-alarm-'));
  try {
    await writeFile(join(folder, FILE), alarmSound());
    for (const [program, ...args] of PLAYERS[process.platform] ?? []) {
      while (await run(program, args, { cwd: folder, signal })) await pause(SILENCE_MS);
      if (signal.aborted) return;
    }
    throw new Error('Nothing here plays a sound');
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

/**
 * Whether the program has done it.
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

const RATE = 8000;
const SECONDS = 2;
const HEADER = 44;

/** A WAV file: 8 bits, one channel, two tones in turn. */
function alarmSound() {
  const length = RATE * SECONDS;
  const file = Buffer.alloc(HEADER + length);
  file.write('RIFF', 0);
  file.writeUInt32LE(HEADER - 8 + length, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(RATE, 24);
  file.writeUInt32LE(RATE, 28);
  file.writeUInt16LE(1, 32);
  file.writeUInt16LE(8, 34);
  file.write('data', 36);
  file.writeUInt32LE(length, 40);
  for (let i = 0; i < length; i++) {
    const hertz = Math.floor((4 * i) / RATE) % 2 ? 1000 : 700;
    file[HEADER + i] = 128 + 100 * Math.sign(Math.sin((2 * Math.PI * hertz * i) / RATE));
  }
  return file;
}
