import type { LightCodes, SeamarkRecord, SeamarkType } from '../../../common/encObjects';
import { s57Codes, s57List, s57Words } from '../../../common/s57Words';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { seamarks as texts } from './objectTexts';

/** A mark with all lights at its position. A sector light has one entry for each sector. */
export interface Seamark extends SeamarkRecord {
  lights: readonly LightCodes[];
}

/** Code of the attribute STATUS. */
const EXTINGUISHED = '11';
/** True unless the chart says that the light is extinguished. */
export const isShining = ({ status }: LightCodes) => !s57Codes(status).includes(EXTINGUISHED);

/** Whether a record describes a light at all. */
const hasLight = (light: LightCodes) => light.litchr !== undefined || light.colour !== undefined;

const lightsOf = (mark: SeamarkRecord): LightCodes[] =>
  [mark.light ?? (mark.type === 'light' ? mark : {})].filter(hasLight);

/** Merges lights into the mark at the same position, so that one card shows all of them. */
export function attachLights(records: readonly SeamarkRecord[]): Seamark[] {
  const marks: Seamark[] = [];
  const lightsByPosition = new Map<string, LightCodes[]>();
  const lightsLast = [...records].sort((a, b) => Number(a.type === 'light') - Number(b.type === 'light'));
  for (const record of lightsLast) {
    const position = `${record.lat},${record.lon}`;
    const lightsOfMark = lightsByPosition.get(position);
    const lights = lightsOf(record);
    if (lightsOfMark && record.type === 'light') lightsOfMark.push(...lights);
    else marks.push({ ...record, lights });
    if (!lightsOfMark) lightsByPosition.set(position, lights);
  }
  return marks;
}

export type Quadrant = 'N' | 'E' | 'S' | 'W';

/** The appearance of a mark. Two marks with the same sign look the same. */
export interface SeamarkSign {
  type: SeamarkType;
  /** The side of the channel that a lateral mark stands on. Where channels divide, the side of the preferred channel. */
  hand?: 'port' | 'starboard';
  quadrant?: Quadrant;
  /** Colour codes of S-57, from the top or the left. Empty if unknown. */
  colours: readonly string[];
  /** Whether the stripes are vertical. */
  isUpright: boolean;
  /** Colour code of the light; "several" for more than one colour, "unknown" if the chart gives none. Absent without a light. */
  light?: string;
}

const QUADRANTS: Readonly<Record<number, Quadrant>> = { 1: 'N', 2: 'E', 3: 'S', 4: 'W' };
/**
 * The side on which a lateral mark stands, by the codes of CATLAM. Marks with the codes 3 and 4 stand where channels divide: 3
 * on the port side of the preferred channel, 4 on its starboard side.
 */
const HANDS: Readonly<Record<number, SeamarkSign['hand']>> = {
  1: 'port',
  2: 'starboard',
  3: 'port',
  4: 'starboard',
};

/** Code of the attribute COLPAT. */
const VERTICAL_STRIPES = '2';

/**
 * Colours of the marks that look the same worldwide, for charts without colours. Lateral marks differ between regions. The codes
 * are those of S-57: 1 white, 2 black, 3 red, 6 yellow.
 */
const USUAL_COLOURS: Readonly<Record<string, readonly string[]>> = {
  N: ['2', '6'],
  E: ['2', '6', '2'],
  S: ['6', '2'],
  W: ['6', '2', '6'],
  isolated: ['2', '3', '2'],
  safewater: ['3', '1', '3', '1'],
};

/** Returns the appearance of a mark. */
export function signOf({ type, catlam = 0, catcam = 0, colour, colpat, lights }: Seamark): SeamarkSign {
  const quadrant = type.endsWith('cardinal') ? QUADRANTS[catcam] : undefined;
  const chartedColours = s57Codes(colour);
  const usualColours = USUAL_COLOURS[quadrant ?? type.replace(/^.*_/, '')] ?? [];
  const bodyColours = chartedColours.length > 0 ? chartedColours : usualColours;
  const shiningLights = lights.filter(isShining);
  const lightColours = new Set(shiningLights.flatMap((light) => s57Codes(light.colour)));
  const [firstLightColour = 'unknown'] = lightColours;
  const lightColour = lightColours.size > 1 ? 'several' : firstLightColour;
  return {
    type,
    hand: type.endsWith('lateral') ? HANDS[catlam] : undefined,
    quadrant,
    colours: type === 'light' ? [] : bodyColours,
    isUpright: colpat === VERTICAL_STRIPES || type.endsWith('safewater'),
    light: shiningLights.length > 0 ? lightColour : undefined,
  };
}

/** Size of a mark's icon at a zoom level. */
export const seamarkIconSize = (zoom: number) => (zoom <= 11 ? 36 : zoom <= 12 ? 44 : zoom <= 14 ? 54 : 64);

/** Codes of the attribute EXCLIT: lights that are shown only by day, or only in fog. */
const LIMITED_EXHIBITION = [2, 3];
/** Codes of STATUS: occasional, disused, intermittent, temporary, extinguished. */
const UNRELIABLE = ['2', '4', '5', '7', EXTINGUISHED];

/** Notes on a light's visibility: its intensity, obscured sectors, limited times, or an unreliable status. */
const visibilityNotes = ({ litvis, exclit = 0, status }: LightCodes) => [
  s57List('LITVIS', litvis),
  LIMITED_EXHIBITION.includes(exclit) && s57Words('EXCLIT', exclit),
  s57List(
    'STATUS',
    s57Codes(status)
      .filter((code) => UNRELIABLE.includes(code))
      .join(),
  ),
];

/** Describes a light: "flashing (2) red 6s 3M", "fixed white obscured from 90° to 180°". */
export function seamarkLightDescription(light: LightCodes, t: TextLookup): string {
  const { litchr, siggrp = '', colour, sigper, valnmr, sectr1, sectr2 } = light;
  const character = litchr === undefined ? null : s57Words('LITCHR', litchr);
  const colours = s57List('COLOUR', colour);
  const isGroup = /\w/.test(siggrp) && siggrp !== '(1)';
  return [
    character && t(character),
    isGroup && siggrp,
    colours && t(colours),
    sigper && formatWithUnit(sigper, 's'),
    valnmr && `${formatNumber(valnmr)}M`,
    ...visibilityNotes(light).map((note) => note && t(note)),
    sectr1 !== undefined &&
      sectr2 !== undefined &&
      t(texts.sector, { from: formatNumber(sectr1), to: formatNumber(sectr2) }),
  ]
    .filter(Boolean)
    .join(' ');
}
