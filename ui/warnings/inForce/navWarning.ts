import type { LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { dateTimeIn } from '../dateTimeGroup';
import { areasAndPlaces } from '../positionsInText';

/** Of two copies of a warning, that of the source named first is kept. */
export const NAV_WARNING_SOURCES = [
  'shom-secom',
  'shom-text',
  'nga',
  'admiralty',
  'kystverket',
  'portugal',
] as const;
export type NavWarningSource = (typeof NAV_WARNING_SOURCES)[number];

/** The gravest first. */
export const SEVERITIES = ['danger', 'warning', 'caution', 'info'] as const;
export type NavWarningSeverity = (typeof SEVERITIES)[number];

/** A navigational warning in force. */
export interface NavWarning {
  /** Stays the same when the list comes anew. */
  id: string;
  source: NavWarningSource;
  title: string;
  description: string;
  severity: NavWarningSeverity;
  /** Places that its text names, but for the corners of areas. Both may be empty: the warning stands in the list alone. */
  places: readonly LatLng[];
  areas: readonly (readonly LatLng[])[];
  /** As the source writes it. */
  dateIssued: string;
  /** Epoch milliseconds; null where only the year is known, or nothing. */
  issuedAt: number | null;
  dateExpires?: string;
  navArea?: string;
  messageNumber?: string;
}

/** What a source tells of a warning; the rest stands in its text. */
export interface WarningText
  extends Pick<
    NavWarning,
    'source' | 'title' | 'description' | 'dateIssued' | 'dateExpires' | 'navArea' | 'messageNumber'
  > {
  /** Within its source. Without one the text itself tells one warning from another. */
  key: string;
  /** For a source that tells them apart from the text. */
  areas?: readonly (readonly LatLng[])[];
  places?: readonly LatLng[];
}

export function navWarning({ key, areas, places, ...told }: WarningText): NavWarning {
  const inText = areasAndPlaces(told.description);
  const isPlaced = Boolean(areas?.length || places?.length);
  const words = (key || told.description.slice(0, 60)).toLowerCase().replace(/[^\p{L}\d]+/gu, '-');
  const only = ({ lat, lng }: LatLng) => ({ lat, lng });
  return {
    ...told,
    id: `${told.source}-${words}`,
    severity: classifyWarningSeverity(told.description || told.title),
    areas: isPlaced ? (areas ?? []) : inText.areas.map((corners) => corners.map(only)),
    places: isPlaced ? (places ?? []) : inText.places.map(only),
    issuedAt: dateTimeIn(told.dateIssued),
  };
}

/** In English and Portuguese, without accents. Plurals count too. */
const KEYWORDS: readonly [NavWarningSeverity, RegExp][] = [
  [
    'danger',
    /\b(?:danger(?:ous)?|mine|wreck|unexploded|uxo|firing|shoot(?:ing)?|missile|perigos?[oa]?|mina|naufragio|destroco|explosivo|tiro|missi(?:l|ei))(?:e?s)?\b/,
  ],
  [
    'warning',
    /\b(?:warning|restricted|prohibited|obstruction|cable|pipe(?:line)?|proibid[oa]|interdit[oa]|obstruc(?:ao|oe)|cabo submarino)s?\b/,
  ],
  [
    'caution',
    /\b(?:caution|temporary|buoy|light|unlit|extinguished|temporari[oa]|boia|farol(?:im)?|luz|apagad[oa])(?:e?s)?\b/,
  ],
];

/** By the gravest word in its text. */
export function classifyWarningSeverity(text: string): NavWarningSeverity {
  const plain = withoutAccents(text);
  return KEYWORDS.find(([, words]) => words.test(plain))?.[0] ?? 'info';
}

const YEAR_IN_NUMBER = /\/(\d{4}|\d\d)$/;

/** For the order of the list; a warning known by its year only counts as of its middle. 0 when nothing is known. */
export function navWarningIssueTime({ issuedAt, messageNumber = '', title }: NavWarning): number {
  if (issuedAt !== null) return issuedAt;
  const year = YEAR_IN_NUMBER.exec(messageNumber)?.[1] ?? /\/(\d{4})\b/.exec(title)?.[1];
  return year ? Date.UTC(Number(year.length === 2 ? `20${year}` : year), 6, 1) : 0;
}

/** One of each warning, the newest first, whatever the number of sources that give it. */
export function dedupeNavWarnings(warnings: readonly NavWarning[]): NavWarning[] {
  const kept = new Map<string, NavWarning>();
  const rank = ({ source }: NavWarning) => NAV_WARNING_SOURCES.indexOf(source);
  for (const warning of warnings) {
    const { id, navArea = '', messageNumber } = warning;
    const key = messageNumber ? `${navArea}-${messageNumber}` : id;
    const known = kept.get(key);
    if (!known || rank(warning) < rank(known)) kept.set(key, warning);
  }
  return [...kept.values()].sort((a, b) => navWarningIssueTime(b) - navWarningIssueTime(a));
}
