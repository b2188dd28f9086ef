import type { LightCodes, SeamarkRecord, SeamarkType } from '../../../common/encObjects';
import { s57Codes, s57List, s57Words } from '../../../common/s57Words';
import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { seamarks as texts } from './objectTexts';

/** A mark with all lights at its place: a light with sectors is several. */
export interface Seamark extends SeamarkRecord {
  lights: readonly LightCodes[];
}

const EXTINGUISHED = '11';
export const isShining = ({ status }: LightCodes) => !s57Codes(status).includes(EXTINGUISHED);

const isLit = (light: LightCodes) => light.litchr !== undefined || light.colour !== undefined;

const lightsOf = (mark: SeamarkRecord): LightCodes[] =>
  [mark.light ?? (mark.type === 'light' ? mark : {})].filter(isLit);

/** Lights that stand where another mark does belong to it, so that one press reads them all. */
export function withTheirLights(records: readonly SeamarkRecord[]): Seamark[] {
  const marks: Seamark[] = [];
  const lightsAt = new Map<string, LightCodes[]>();
  const lightsLast = [...records].sort((a, b) => Number(a.type === 'light') - Number(b.type === 'light'));
  for (const record of lightsLast) {
    const place = `${record.lat},${record.lon}`;
    const there = lightsAt.get(place);
    const lights = lightsOf(record);
    if (there && record.type === 'light') there.push(...lights);
    else marks.push({ ...record, lights });
    if (!there) lightsAt.set(place, lights);
  }
  return marks;
}

export type Quadrant = 'N' | 'E' | 'S' | 'W';

/** How a mark is drawn. Two marks with the same sign look the same. */
export interface SeamarkSign {
  type: SeamarkType;
  /** By which hand a lateral mark is passed; also the preferred side where channels part. */
  hand?: 'port' | 'starboard';
  quadrant?: Quadrant;
  /** S-57's codes, from the top or the left. None where the chart doesn't tell them. */
  colours: readonly string[];
  isUpright: boolean;
  /** The code of its light's colour; 'several' for a light with more than one. */
  light?: string;
}

const QUADRANTS: Readonly<Record<number, Quadrant>> = { 1: 'N', 2: 'E', 3: 'S', 4: 'W' };
/** 3 marks the port side where the channel to starboard is preferred, 4 the starboard side. */
const HANDS: Readonly<Record<number, SeamarkSign['hand']>> = {
  1: 'port',
  2: 'starboard',
  3: 'port',
  4: 'starboard',
};

const [VERTICAL_STRIPES] = ['2'];

/** What these marks look like all over the world. A lateral mark's colour differs from one region to the other. */
const USUAL_COLOURS: Readonly<Record<string, readonly string[]>> = {
  N: ['2', '6'],
  E: ['2', '6', '2'],
  S: ['6', '2'],
  W: ['6', '2', '6'],
  isolated: ['2', '3', '2'],
  safewater: ['3', '1', '3', '1'],
};

export function signOf({ type, catlam = 0, catcam = 0, colour, colpat, lights }: Seamark): SeamarkSign {
  const quadrant = type.endsWith('cardinal') ? QUADRANTS[catcam] : undefined;
  const known = s57Codes(colour);
  const usual = USUAL_COLOURS[quadrant ?? type.replace(/^.*_/, '')] ?? [];
  const shining = lights.filter(isShining);
  const shown = new Set(shining.flatMap((light) => s57Codes(light.colour)));
  const [first = 'unknown'] = shown;
  return {
    type,
    hand: type.endsWith('lateral') ? HANDS[catlam] : undefined,
    quadrant,
    colours: type === 'light' ? [] : known.length > 0 ? known : usual,
    isUpright: colpat === VERTICAL_STRIPES || type.endsWith('safewater'),
    light: shining.length === 0 ? undefined : shown.size > 1 ? 'several' : first,
  };
}

/** The marks grow as the chart comes closer. */
export const seamarkIconSize = (zoom: number) => (zoom <= 11 ? 36 : zoom <= 12 ? 44 : zoom <= 14 ? 54 : 64);

/** By day only, or in fog. */
const SELDOM_SHOWN = [2, 3];
/** Occasional, disused, intermittent, temporary. */
const NOT_RELIED_ON = ['2', '4', '5', '7', EXTINGUISHED];

/** Why the light may not be seen as its character says. */
const limitsOf = ({ litvis, exclit = 0, status }: LightCodes) => [
  s57List('LITVIS', litvis),
  SELDOM_SHOWN.includes(exclit) && s57Words('EXCLIT', exclit),
  s57List(
    'STATUS',
    s57Codes(status)
      .filter((code) => NOT_RELIED_ON.includes(code))
      .join(),
  ),
];

/** "flashing (2) red 6s 3M", "morse (A) white 10s", "fixed white obscured from 90° to 180°". */
export function seamarkLightDescription(light: LightCodes, t: TextLookup): string {
  const { litchr, siggrp = '', colour, sigper, valnmr, sectr1, sectr2 } = light;
  const character = litchr === undefined ? null : s57Words('LITCHR', litchr);
  const colours = s57List('COLOUR', colour);
  const isGroup = /\w/.test(siggrp) && siggrp !== '(1)';
  return [
    character && t(character),
    isGroup && siggrp,
    colours && t(colours),
    sigper && `${formatNumber(sigper)}s`,
    valnmr && `${formatNumber(valnmr)}M`,
    ...limitsOf(light).map((words) => words && t(words)),
    sectr1 !== undefined &&
      sectr2 !== undefined &&
      t(texts.sector, { from: formatNumber(sectr1), to: formatNumber(sectr2) }),
  ]
    .filter(Boolean)
    .join(' ');
}
