import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { defineTexts, type Text } from '../../core/i18n/texts';
import { positionsInText, type WrittenPosition } from '../positionsInText';
import { navareaIn, stationOf } from './navtexStations';
import { NAVTEX_FORECAST_ZONES, type NavtexForecastZone } from './navtexZones';
import { isEnglish } from './translateNavtex';

export const NAVTEX_SUBJECT_CODES = defineTexts({
  A: ['Navigational warnings', 'Avis aux navigateurs'],
  B: ['Meteorological warnings', 'Avis météorologiques'],
  C: ['Ice reports', 'Rapports de glaces'],
  D: ['Search and rescue / Piracy', 'Recherche et sauvetage / Piraterie'],
  E: ['Weather forecasts', 'Prévisions météo'],
  F: ['Pilot service messages', 'Messages de pilotage'],
  G: ['AIS messages', 'Messages AIS'],
  H: ['LORAN messages', 'Messages LORAN'],
  I: ['Not in use', 'Non utilisé'],
  J: ['GNSS / SATNAV messages', 'Messages GNSS / SATNAV'],
  K: ['Electronic navaid messages', 'Messages aides à la navigation'],
  L: ['Additional navigational warnings', 'Avis complémentaires aux navigateurs'],
  Z: ['No messages on hand', 'Pas de messages en attente'],
});

const NavtexHeader = v.object({
  /** The letters of station and subject, and the message's number in two figures. */
  stationId: v.string(),
  category: v.string(),
  messageNumber: v.string(),
});
export type NavtexHeader = v.InferOutput<typeof NavtexHeader>;

/** A message as it is kept; its wording follows the language in which it is read. */
export const NavtexMessage = v.object({
  id: v.string(),
  rawText: v.string(),
  header: v.nullable(NavtexHeader),
  /** "Niton (United Kingdom)"; null where nobody can tell which station it was. */
  stationName: v.nullable(v.string()),
  stationArea: v.nullable(v.string()),
  origin: v.picklist(['typed', 'received', 'picture']),
  /** Epoch milliseconds. */
  decodedAt: v.number(),
});
export type NavtexMessage = v.InferOutput<typeof NavtexMessage>;

/** A start group with a subject that exists; else null. */
export function parseNavtexHeader(text: string): NavtexHeader | null {
  const [, stationId = '', category = '', messageNumber = ''] =
    /ZCZC\s*([A-Z])\s?([A-Z])\s?(\d\d)/.exec(text.toUpperCase()) ?? [];
  return category in NAVTEX_SUBJECT_CODES ? { stationId, category, messageNumber } : null;
}

/** Of a piece that is no more than noise between two messages. */
const LEAST_LETTERS = 12;

/**
 * The messages of a text. "ZCZC" begins a new one, also where the "NNNN" before it was lost; what stands before the first
 * is a message whose beginning was lost.
 */
export function navtexMessagesIn(text: string): string[] {
  const pieces = text.replace(/\r\n?/g, '\n').split(/(?=ZCZC)|(?<=NNNN)(?![A-Z])/i);
  const isMessage = (piece: string) =>
    /^ZCZC/i.test(piece) || (piece.match(/\p{L}/gu)?.length ?? 0) >= (pieces.length > 1 ? LEAST_LETTERS : 1);
  return pieces.map((piece) => piece.trim()).filter(isMessage);
}

let count = 0;

interface Reception extends Pick<NavtexMessage, 'origin'> {
  now: number;
  boat: LatLng | null;
}

/** Reads one message: who sent it, and about what. */
export function decodeNavtexMessage(text: string, { origin, now, boat }: Reception): NavtexMessage {
  const rawText = text.trim();
  const header = parseNavtexHeader(rawText);
  const station = header && stationOf(header.stationId, rawText, { inEnglish: isEnglish(rawText), boat });
  return {
    id: `navtex-${now}-${++count}`,
    rawText,
    header,
    stationName: station && `${station.name} (${station.country})`,
    stationArea: navareaIn(rawText) ?? station?.navareas.join('/') ?? null,
    origin,
    decodedAt: now,
  };
}

const unknown: Text = ['Unknown', 'Inconnu'];

export const subjectOf = ({ header }: Pick<NavtexMessage, 'header'>): Text =>
  NAVTEX_SUBJECT_CODES[header?.category as keyof typeof NAVTEX_SUBJECT_CODES] ?? unknown;

/** Each place that a text names, once. */
export function extractNavtexPositions(text: string): WrittenPosition[] {
  const seen = new Set<string>();
  return positionsInText(text).filter(({ lat, lng }) => {
    const place = `${lat.toFixed(4)} ${lng.toFixed(4)}`;
    return !seen.has(place) && seen.add(place);
  });
}

const byLength = NAVTEX_FORECAST_ZONES.flatMap((zone) =>
  [...new Set(zone.name)].map((name) => ({ zone, words: plain(name) })),
).sort((a, b) => b.words.length - a.words.length);

function plain(text: string): string {
  return withoutAccents(text).replace(/[^a-z\d]+/g, ' ');
}

/** The forecast areas that a text names. "North Biscay" doesn't name Biscay, too. */
export function detectNavtexZones(text: string): NavtexForecastZone[] {
  let left = ` ${plain(text)} `;
  const found = new Set<NavtexForecastZone>();
  for (const { zone, words } of byLength) {
    if (!left.includes(` ${words} `)) continue;
    found.add(zone);
    left = left.replaceAll(` ${words} `, ' . ');
  }
  return [...found];
}

/**
 * Stations repeat a message for days. Two receptions of one are equal but for the stars that a receiver prints for what it
 * didn't understand, and make one text with fewer of them; null for two messages.
 */
export function mergedRepeat(held: string, received: string): string | null {
  if (held.length !== received.length) return null;
  let merged = '';
  for (let i = 0; i < held.length; i++) {
    const [one = '', other = ''] = [held[i], received[i]];
    if (one !== other && one !== '*' && other !== '*') return null;
    merged += one === '*' ? other : one;
  }
  return merged;
}
