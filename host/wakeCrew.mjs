// Plain JavaScript, because the launcher needs it too.
import { spawn } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

/** Without its window the program doesn't know the sailor's choice of language, so it uses the system's. */
const speaksFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');

/** @param {number} pauseMs */
function textFor(pauseMs) {
  const isLong = pauseMs >= 60_000;
  const time = isLong ? `${pauseMs / 60_000} min` : `${pauseMs / 1000} s`;
  return speaksFrench
    ? `Brivanta s’est arrêté : aucune veille en cours. Redémarrage dans ${time}, ou dès que vous l’ouvrez.`
    : `Brivanta has stopped: no watch is being kept. It restarts in ${time}, or at once when you open it.`;
}

/**
 * Alerts the crew that the watch is interrupted, while there is no window to do it: a system notification, and an alarm sound that
 * lasts until the returned function is called.
 * @param {number} pauseMs until the program tries again
 */
export function wakeCrew(pauseMs) {
  const text = textFor(pauseMs);
  console.error(`[main] ${text}`);
  const stopped = new AbortController();
  notify(text);
  void ring(stopped.signal);
  return () => stopped.abort();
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
 * Repeats the alarm sound until the signal is aborted. Each time the first player that works plays it, as a sound device can be busy
 * for a while. The last resort is the terminal's bell.
 * @param {AbortSignal} signal
 */
async function ring(signal) {
  const folder = await soundFolder();
  while (!signal.aborted) {
    if (!(folder && (await play(folder, signal)))) process.stderr.write('\x07');
    await pause(SILENCE_MS);
  }
  if (folder) await rm(folder, { recursive: true, force: true });
}

/** Writes the sound file into a new folder and returns that. On a full disk, Linux still has room in memory. */
async function soundFolder() {
  for (const parent of [tmpdir(), '/dev/shm']) {
    const folder = await mkdtemp(join(parent, 'brivanta-alarm-')).catch(() => null);
    if (!folder) continue;
    const isWritten = await writeFile(join(folder, FILE), alarmSound()).then(
      () => true,
      () => false,
    );
    if (isWritten) return folder;
    await rm(folder, { recursive: true, force: true });
  }
  return null;
}

/**
 * Plays the sound once. False when no player works.
 * @param {string} cwd
 * @param {AbortSignal} signal
 */
async function play(cwd, signal) {
  for (const [program, ...args] of PLAYERS[process.platform] ?? [])
    if (signal.aborted || (await run(program, args, { cwd, signal }))) return true;
  return false;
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
