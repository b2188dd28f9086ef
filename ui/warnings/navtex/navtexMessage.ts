import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import type { Text } from '../../core/i18n/texts';
import { positionsInText, type WrittenPosition } from '../positionsInText';
import { withoutNames } from './messageParts';
import { NAVTEX_SUBJECT_CODES, NavtexHeader, parseNavtexHeader } from './navtexHeader';
import { navareaIn, stationOf } from './navtexStations';
import { NAVTEX_FORECAST_ZONES, type NavtexForecastZone, withFullNames } from './navtexZones';
import { isEnglish } from './translateNavtex';

/** A message as it is stored. It is translated each time it is shown, so that it follows a change of language. */
export const NavtexMessage = v.object({
  id: v.string(),
  rawText: v.string(),
  header: v.nullable(NavtexHeader),
  /** The station's name; null if it can't be identified. `stationLabel` adds the country. */
  stationName: v.nullable(v.string()),
  stationArea: v.nullable(v.string()),
  origin: v.picklist(['typed', 'received', 'picture']),
  /** Epoch milliseconds. */
  decodedAt: v.number(),
});
export type NavtexMessage = v.InferOutput<typeof NavtexMessage>;

/** Minimum number of letters in a text before, between or after messages. A shorter one is noise. */
const MIN_LETTERS = 12;

/**
 * Splits a text into its messages, from "ZCZC" to "NNNN". Each of these marks may be missing: a message also ends at
 * the next "ZCZC", and the text may begin within one.
 */
export function navtexMessagesIn(text: string): string[] {
  const pieces = text.replace(/\r\n?/g, '\n').split(/(?=ZCZC)|(?<=NNNN)(?![A-Z])/i);
  const isMessage = (piece: string) =>
    /^ZCZC/i.test(piece) || (piece.match(/\p{L}/gu)?.length ?? 0) >= (pieces.length > 1 ? MIN_LETTERS : 1);
  return pieces.map((piece) => piece.trim()).filter(isMessage);
}

/** Counter for the whole program, which makes the ids of messages unique within a millisecond. */
let messageCount = 0;

/** How, when and where a message was received. */
interface Reception extends Pick<NavtexMessage, 'origin'> {
  now: number;
  boat: LatLng | null;
}

/** Decodes one message: finds its header, station and area. */
export function decodeNavtexMessage(text: string, { origin, now, boat }: Reception): NavtexMessage {
  const rawText = text.trim();
  const header = parseNavtexHeader(rawText);
  const station = header && stationOf(header.stationId, rawText, { inEnglish: isEnglish(rawText), boat });
  return {
    id: `navtex-${now}-${++messageCount}`,
    rawText,
    header,
    stationName: station?.name ?? null,
    stationArea: navareaIn(rawText) ?? station?.navareas.join('/') ?? null,
    origin,
    decodedAt: now,
  };
}

const UNKNOWN_SUBJECT: Text = ['Unknown', 'Inconnu'];

export const subjectOf = ({ header }: Pick<NavtexMessage, 'header'>): Text =>
  NAVTEX_SUBJECT_CODES[header?.category as keyof typeof NAVTEX_SUBJECT_CODES] ?? UNKNOWN_SUBJECT;

/** Finds the positions in a text, each only once. */
export function extractNavtexPositions(text: string): WrittenPosition[] {
  const foundPlaces = new Set<string>();
  return positionsInText(text).filter(({ lat, lng }) => {
    const place = `${lat.toFixed(4)} ${lng.toFixed(4)}`;
    return !foundPlaces.has(place) && foundPlaces.add(place);
  });
}

/** The English and French names of all zones, the longest first. */
const zonesByNameLength = NAVTEX_FORECAST_ZONES.flatMap((zone) =>
  [...new Set(zone.name)].map((name) => ({ zone, plainName: plainText(name) })),
).sort((a, b) => b.plainName.length - a.plainName.length);

function plainText(text: string): string {
  return withoutAccents(text).replace(/[^a-z\d]+/g, ' ');
}

/**
 * Finds the forecast areas in a text. The longest names are looked for first, so that "North Biscay" isn't also
 * Biscay.
 */
export function detectNavtexZones(text: string): NavtexForecastZone[] {
  let remainingText = ` ${plainText(withFullNames(withoutNames(text)))} `;
  const zones = new Set<NavtexForecastZone>();
  for (const { zone, plainName } of zonesByNameLength) {
    if (!remainingText.includes(` ${plainName} `)) continue;
    zones.add(zone);
    remainingText = remainingText.replaceAll(` ${plainName} `, ' . ');
  }
  return [...zones];
}

/**
 * Merges two receptions of the same message, which stations repeat for days. A receiver prints stars for characters
 * that it couldn't read, and the other reception may have them. Returns null for different messages.
 */
export function mergedRepeat(earlier: string, received: string): string | null {
  if (earlier.length !== received.length) return null;
  let merged = '';
  for (let i = 0; i < earlier.length; i++) {
    const before = earlier.charAt(i);
    const now = received.charAt(i);
    if (before !== now && before !== '*' && now !== '*') return null;
    merged += before === '*' ? now : before;
  }
  return merged;
}
