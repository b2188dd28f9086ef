import type { LatLng } from '../../../common/sphere';

/** Parses and formats positions as sailors write them: "41°30.05′N / 09°16.36′E", "-5.25", "3831.8N 02837.5W". */

/** The French decimal separator: "5,25". */
const DECIMAL_COMMA = /(?<=\d),(?=\d)/g;
const SIGNS = /[°º′'’ʹ″"”ʺ]/g;
/** O is the French W ("ouest"). */
const HEMISPHERE = /[NSEWO]/i;
/** Degrees and minutes in one number, as instruments write them: "3831.8" or "02837.5". */
const RUN_TOGETHER = /^(\d{2,3})(\d{2}(?:\.\d*)?)$/;
/** Longer texts are no position. With many spaces their parsing would block the page. */
const MAX_LETTERS = 100;

/** Parses one coordinate in any usual notation ("41°30.05′N", "N 41 30 3", "-5.25") to decimal degrees. Null if unreadable. */
export function parseCoordinateComponent(text: string): number | null {
  if (text.length > MAX_LETTERS) return null;
  const trimmed = text.trim();
  const [, leadingLetter, textAfterLetter] = /^([NSEWO])\s*(.+)$/i.exec(trimmed) ?? [];
  const [, textBeforeLetter, trailingLetter] =
    textAfterLetter === undefined ? (/^(.+?)\s*([NSEWO])$/i.exec(trimmed) ?? []) : [];
  const hemisphere = (leadingLetter ?? trailingLetter ?? '').toUpperCase();
  const numbersText = (textAfterLetter ?? textBeforeLetter ?? trimmed)
    .replace(SIGNS, ' ')
    .replace(DECIMAL_COMMA, '.')
    .trim();
  // A hyphen separates degrees and minutes only if there is a letter. Otherwise it could be a minus sign.
  const pieces = (hemisphere ? numbersText.replace(/(?<=\d)-(?=\d)/g, ' ') : numbersText).split(/\s+/);
  const runTogether = hemisphere && pieces.length === 1 && RUN_TOGETHER.exec(pieces[0] ?? '');
  const numbers = (runTogether ? runTogether.slice(1) : pieces).map((piece) =>
    piece === '' ? Number.NaN : Number(piece),
  );
  if (numbers.length > 3 || !numbers.every(Number.isFinite)) return null;
  const [degrees = 0, minutes = 0, seconds = 0] = numbers;
  if (minutes >= 60 || seconds >= 60) return null;
  const value = Math.abs(degrees) + minutes / 60 + seconds / 3600;
  const negative = /[SWO]/.test(hemisphere) || pieces[0]?.startsWith('-');
  return negative ? -value : value;
}

/** Parses a position in any usual notation. Without letters, the first number is the latitude. Null if unreadable. */
export function parseCoordinatePair(text: string): LatLng | null {
  if (text.length > MAX_LETTERS) return null;
  const trimmed = text.trim();
  return (
    readPair(splitAtLetters(trimmed)) ??
    readPair(splitPair(trimmed)) ??
    // First a comma is taken as the separator of the two coordinates, then as a decimal comma.
    readPair(splitPair(trimmed.replace(DECIMAL_COMMA, '.')))
  );
}

function readPair(parts: string[]): LatLng | null {
  const [first, second] = parts.map(parseCoordinateComponent);
  if (parts.length !== 2 || first == null || second == null) return null;
  const [letter1 = '', letter2 = ''] = parts.map((part) => HEMISPHERE.exec(part)?.[0].toUpperCase());
  if (/[NS]{2}|[EWO]{2}/.test(letter1 + letter2)) return null;
  const swapped = /[EWO]/.test(letter1) && /[NS]/.test(letter2);
  const [lat, lng] = swapped ? [second, first] : [first, second];
  return Math.abs(lat) <= 90 && Math.abs(lng) <= 180 ? { lat, lng } : null;
}

/** Splits a text in which each coordinate begins or ends with its letter: "N38 31 W28 37". Empty for any other. */
function splitAtLetters(text: string): string[] {
  const parts =
    /^([NSEWO][^NSEWO]+?)[\s,;/]*([NSEWO][^NSEWO]+)$/i.exec(text) ??
    /^([^NSEWO]+[NSEWO])[\s,;/]*([^NSEWO]+[NSEWO])$/i.exec(text);
  return parts?.slice(1) ?? [];
}

/** Splits at a slash or semicolon, if there is one; else at a comma, else at a letter, else at spaces. */
function splitPair(text: string): string[] {
  if (/[/;]/.test(text)) return text.split(/[/;]/);
  if (text.includes(',')) return text.split(',');
  const byLetter = /^(.+[NSEWO])\s+(.+)$/i.exec(text) ?? /^(.+?)\s+([NSEWO].*)$/i.exec(text);
  return byLetter ? byLetter.slice(1) : text.split(/\s+/);
}

/** Splits decimal degrees, without their sign. Seconds are rounded to tenths first, so that they never show as 60. */
export function degreesMinutesSeconds(value: number): { degrees: number; minutes: number; seconds: number } {
  const tenths = Math.round(Math.abs(value) * 36_000); // tenths of a second
  return {
    degrees: Math.floor(tenths / 36_000),
    minutes: Math.floor(tenths / 600) % 60,
    seconds: (tenths % 600) / 10,
  };
}
