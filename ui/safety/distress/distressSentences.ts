import { wrapNmeaSentence } from '../../../common/nmea';
import type { LatLng } from '../../../common/sphere';

/** Codes for the nature of distress (ITU-R M.493), in the order in which the list offers them. */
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

/** The boat's position, with the time in epoch milliseconds at which it was measured: the call reports both. */
export interface DistressPosition extends LatLng {
  at: number;
}

/** How a ship identifies itself in a call. */
export interface CallingShip {
  mmsi: string;
  vesselName: string;
}

export const isValidMmsi = (mmsi: string) => /^\d{9}$/.test(mmsi);

const frameDistressSentence = (...fields: string[]) => `${wrapNmeaSentence(fields.join(','))}\r\n`;

const zeroPadded = (value: number, width: number) => String(value).padStart(width, '0');

/**
 * Splits an angle into degrees and minutes. Rounding it to ten-thousandths of a minute first avoids a result of 60
 * minutes.
 */
function degreesAndMinutes(value: number) {
  const tenThousandths = Math.round(Math.abs(value) * 600_000);
  return { degrees: Math.floor(tenThousandths / 600_000), minutes: (tenThousandths % 600_000) / 10_000 };
}

/** An angle as RMC sentences write it: ddmm.mmmm, or dddmm.mmmm with a width of 3. */
function rmcField(value: number, width: number): string {
  const { degrees, minutes } = degreesAndMinutes(value);
  return zeroPadded(degrees, width) + minutes.toFixed(4).padStart(7, '0');
}

/** "hhmmss" and "ddmmyy" */
function utcParts(timeMs: number) {
  const [, year = '', month = '', day = '', ...time] =
    /^..(..)-(..)-(..)T(..):(..):(..)/.exec(new Date(timeMs).toISOString()) ?? [];
  return { time: time.join(''), date: day + month + year };
}

/** An RMC sentence with the boat's position, such as a GPS receiver sends. */
export function buildGprmcSentence({ lat, lng, at }: DistressPosition): string {
  const { time, date } = utcParts(at);
  const place = [rmcField(lat, 2), lat >= 0 ? 'N' : 'S', rmcField(lng, 3), lng >= 0 ? 'E' : 'W'];
  return frameDistressSentence('GPRMC', `${time}.00`, 'A', ...place, '0.0', '0.0', date, '', '', 'A');
}

/** A position as DSC calls report it: the quadrant, then latitude and longitude in whole degrees and minutes. */
export function formatDscPosition({ lat, lng }: LatLng): string {
  const quadrant = (lat < 0 ? 2 : 0) + (lng < 0 ? 1 : 0);
  const field = (angle: number, width: number) => {
    const { degrees, minutes } = degreesAndMinutes(angle);
    return zeroPadded(degrees, width) + zeroPadded(Math.floor(minutes), 2);
  };
  return `${quadrant}${field(lat, 2)}${field(lng, 3)}`;
}

/** Spelling of the letters that `normalize` doesn't split into a plain letter and an accent. */
const UNACCENTED: Record<string, string> = { Æ: 'AE', Œ: 'OE', Ø: 'O', Đ: 'D', Ð: 'D', Ł: 'L', Þ: 'TH' };

/** The ship's name as radios can write it: only digits, spaces and unaccented capital letters, 20 at most. */
const radioName = (vesselName: string) =>
  vesselName
    .toUpperCase()
    .normalize('NFD')
    .replace(/[ÆŒØĐÐŁÞ]/g, (letter) => UNACCENTED[letter] ?? '')
    .replace(/[^A-Z0-9 ]/g, '')
    .trim()
    .slice(0, 20);

/** The DSC sentence of a distress call. An "E" in its last field announces a DSE sentence, here with the ship's name. */
export function buildDscDistressSentence(
  { mmsi, vesselName }: CallingShip,
  nature: DscNature,
  position: DistressPosition,
): string {
  const time = utcParts(position.at).time.slice(0, 4);
  const place = formatDscPosition(position);
  const expansion = radioName(vesselName) ? 'E' : '';
  const code = DSC_NATURE_CODES[nature];
  return frameDistressSentence(
    'CDDSC',
    '12', // format: distress
    `${mmsi}0`,
    '12', // category: distress
    code,
    '00', // further communication by radiotelephone
    place,
    time,
    '', // this field and the next are for relayed calls
    '',
    'S', // neither requests nor gives an acknowledgement
    expansion,
  );
}

/**
 * The DSE sentence with the ship's name. Its code is 04: after 00 a receiver would read the name as part of the
 * position.
 */
const buildDseVesselNameSentence = ({ mmsi, vesselName }: CallingShip) =>
  frameDistressSentence('CDDSE', '1', '1', 'A', `${mmsi}0`, '04', radioName(vesselName));

/** All sentences of a distress call, in the order in which they are written to the radio. */
export function distressSentences(
  ship: CallingShip,
  nature: DscNature,
  position: DistressPosition,
): string[] {
  return [
    buildGprmcSentence(position),
    buildDscDistressSentence(ship, nature, position),
    ...(radioName(ship.vesselName) ? [buildDseVesselNameSentence(ship)] : []),
  ];
}
