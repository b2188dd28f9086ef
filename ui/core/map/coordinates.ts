import type { LatLng } from '../../../common/sphere';
import { formatLetters, formatNumber } from '../i18n/format';

/** As French sailors write it. */
const DECIMAL_COMMA = /(?<=\d),(?=\d)/g;
const SIGNS = /[°º′'’ʹ″"”ʺ]/g;

/** Decimal degrees of one coordinate in any usual notation, as "41°30.05′N", "N 41 30 3" or "-5.25"; else null. */
export function parseCoordinateComponent(text: string): number | null {
  const trimmed = text.trim();
  const [, before, after] = /^([NSEW])\s*(.+)$/i.exec(trimmed) ?? [];
  const [, ahead, behind] = after === undefined ? (/^(.+?)\s*([NSEW])$/i.exec(trimmed) ?? []) : [];
  const hemisphere = (before ?? behind ?? '').toUpperCase();
  const pieces = (after ?? ahead ?? trimmed).replace(SIGNS, ' ').trim().split(/\s+/);
  const numbers = pieces.map((piece) =>
    piece === '' ? Number.NaN : Number(piece.replace(DECIMAL_COMMA, '.')),
  );
  if (numbers.length > 3 || !numbers.every(Number.isFinite)) return null;
  const [degrees = 0, minutes = 0, seconds = 0] = numbers;
  const value = Math.abs(degrees) + minutes / 60 + seconds / 3600;
  const negative = hemisphere === 'S' || hemisphere === 'W' || pieces[0]?.startsWith('-');
  return negative ? -value : value;
}

/** A position in any usual notation; letters tell which part is the latitude, else it is the first. */
export function parseCoordinatePair(text: string): LatLng | null {
  // A comma parts latitude from longitude; where that makes no position, it is a decimal one.
  return readPair(splitPair(text.trim())) ?? readPair(splitPair(text.trim().replace(DECIMAL_COMMA, '.')));
}

function readPair(parts: string[]): LatLng | null {
  const [first, second] = parts.map(parseCoordinateComponent);
  if (parts.length !== 2 || first == null || second == null) return null;
  const [letter1, letter2] = parts.map((part) => /[NSEW]/i.exec(part)?.[0].toUpperCase() ?? '');
  const swapped = /[EW]/.test(letter1 ?? '') && /[NS]/.test(letter2 ?? '');
  const [lat, lng] = swapped ? [second, first] : [first, second];
  return Math.abs(lat) <= 90 && Math.abs(lng) <= 180 ? { lat, lng } : null;
}

function splitPair(text: string): string[] {
  if (text.includes('/')) return text.split('/');
  if (text.includes(',')) return text.split(',');
  const byLetter = /^(.+[NSEW])\s+(.+)$/i.exec(text) ?? /^(.+?)\s+([NSEW].*)$/i.exec(text);
  return byLetter ? byLetter.slice(1) : text.split(/\s+/);
}

/** As "43.12345N" and "5.67890W". */
export function hemisphereTexts({ lat, lng }: LatLng): { lat: string; lng: string } {
  return {
    lat: `${formatNumber(Math.abs(lat), 5)}${lat >= 0 ? 'N' : 'S'}`,
    lng: `${formatNumber(Math.abs(lng), 5)}${formatLetters(lng >= 0 ? 'E' : 'W')}`,
  };
}
