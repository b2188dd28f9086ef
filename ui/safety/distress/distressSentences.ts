import { wrapNmeaSentence } from '../../../common/nmea';
import type { LatLng } from '../../../common/sphere';

/** As radios number them (ITU-R M.493), in the order of the list from which one is chosen. */
export const DSC_NATURE_CODES = {
  undesignated: '07',
  fire: '00',
  flooding: '01',
  collision: '02',
  grounding: '03',
  listing: '04',
  sinking: '05',
  disabled: '06',
  abandoning: '08',
  piracy: '09',
  manOverboard: '10',
} as const;
export type DscNature = keyof typeof DSC_NATURE_CODES;

/** Where the boat was, and when: the call carries that time, whenever it is written. */
export interface DistressPosition extends LatLng {
  at: number;
}

export interface CallingShip {
  mmsi: string;
  vesselName: string;
}

export const isValidMmsi = (mmsi: string) => /^\d{9}$/.test(mmsi);

const frameDistressSentence = (...fields: string[]) => `${wrapNmeaSentence(fields.join(','))}\r\n`;

const filled = (value: number, width: number) => String(value).padStart(width, '0');

/** Rounded as a whole to ten-thousandths of a minute, so that no part of it can become sixty. */
function degreesAndMinutes(value: number) {
  const parts = Math.round(Math.abs(value) * 600_000);
  return { degrees: Math.floor(parts / 600_000), minutes: (parts % 600_000) / 10_000 };
}

/** ddmm.mmmm, or with three digits of degrees. */
function rmcField(value: number, width: number): string {
  const { degrees, minutes } = degreesAndMinutes(value);
  return filled(degrees, width) + minutes.toFixed(4).padStart(7, '0');
}

/** "hhmmss" and "ddmmyy" */
function utcParts(at: number) {
  const [, year = '', month = '', day = '', ...time] =
    /^..(..)-(..)-(..)T(..):(..):(..)/.exec(new Date(at).toISOString()) ?? [];
  return { time: time.join(''), date: day + month + year };
}

/** The boat's position, as its receiver would tell it. */
export function buildGprmcSentence({ lat, lng, at }: DistressPosition): string {
  const { time, date } = utcParts(at);
  const place = [rmcField(lat, 2), lat >= 0 ? 'N' : 'S', rmcField(lng, 3), lng >= 0 ? 'E' : 'W'];
  return frameDistressSentence('GPRMC', `${time}.00`, 'A', ...place, '0.0', '0.0', date, '', '', 'A');
}

/** The quadrant, then whole degrees and minutes. */
export function formatDscPosition({ lat, lng }: LatLng): string {
  const quadrant = (lat < 0 ? 2 : 0) + (lng < 0 ? 1 : 0);
  const [north, east] = [degreesAndMinutes(lat), degreesAndMinutes(lng)];
  const minutes = (of: typeof north) => filled(Math.floor(of.minutes), 2);
  return `${quadrant}${filled(north.degrees, 2)}${minutes(north)}${filled(east.degrees, 3)}${minutes(east)}`;
}

/** Letters that are no others with an accent. */
const PLAIN: Record<string, string> = { Æ: 'AE', Œ: 'OE', Ø: 'O', Đ: 'D', Ð: 'D', Ł: 'L', Þ: 'TH' };

/** What a radio can write of a name: letters without their accents. */
const callName = (vesselName: string) =>
  vesselName
    .toUpperCase()
    .normalize('NFD')
    .replace(/[ÆŒØĐÐŁÞ]/g, (letter) => PLAIN[letter] ?? '')
    .replace(/[^A-Z0-9 ]/g, '')
    .trim()
    .slice(0, 20);

/** The last field announces the sentence with the name, which follows at once. */
export function buildDscDistressSentence(
  { mmsi, vesselName }: CallingShip,
  nature: DscNature,
  position: DistressPosition,
): string {
  const time = utcParts(position.at).time.slice(0, 4);
  const place = formatDscPosition(position);
  const more = callName(vesselName) ? 'E' : '';
  const code = DSC_NATURE_CODES[nature];
  return frameDistressSentence('CDDSC', '12', `${mmsi}0`, '12', code, '00', place, time, '', '', 'S', more);
}

/** Under 04 a receiver reads a name; under 00 it would read more of the position. */
const buildDseVesselNameSentence = ({ mmsi, vesselName }: CallingShip) =>
  frameDistressSentence('CDDSE', '1', '1', 'A', `${mmsi}0`, '04', callName(vesselName));

/** One pass of a call. */
export function distressSentences(
  ship: CallingShip,
  nature: DscNature,
  position: DistressPosition,
): string[] {
  return [
    buildGprmcSentence(position),
    buildDscDistressSentence(ship, nature, position),
    ...(callName(ship.vesselName) ? [buildDseVesselNameSentence(ship)] : []),
  ];
}
