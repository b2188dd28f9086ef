import type { LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { dateTimeIn } from '../dateTimeIn';
import { areasAndPlaces } from '../positionsInText';

/**
 * The sources, the preferred ones first. If several sources have the same warning, the preferred one's copy is kept. SHOM has two
 * lists, of which "secom" is for the French coasts. The NGA is American, the Admiralty British, Kystverket Norwegian.
 */
export const NAV_WARNING_SOURCES = [
  'shom-secom',
  'shom-text',
  'nga',
  'admiralty',
  'kystverket',
  'portugal',
] as const;
export type NavWarningSource = (typeof NAV_WARNING_SOURCES)[number];

/** The most severe first. */
export const SEVERITIES = ['danger', 'warning', 'caution', 'info'] as const;
export type NavWarningSeverity = (typeof SEVERITIES)[number];

/** A navigational warning in force. */
export interface NavWarning {
  /** Stays the same when the list is loaded again. */
  id: string;
  source: NavWarningSource;
  title: string;
  description: string;
  severity: NavWarningSeverity;
  /** Single positions. A warning without positions and areas appears only in the list. */
  places: readonly LatLng[];
  /** The corners of each area. */
  areas: readonly (readonly LatLng[])[];
  /** The date in the source's own format. */
  dateIssued: string;
  /** That date in epoch milliseconds; null if at most the year is known. */
  issuedAt: number | null;
  dateExpires?: string;
  navArea?: string;
  messageNumber?: string;
}

/** The fields of a warning that its source provides. `navWarning` derives the others. */
export interface WarningFields
  extends Pick<
    NavWarning,
    'source' | 'title' | 'description' | 'dateIssued' | 'dateExpires' | 'navArea' | 'messageNumber'
  > {
  /** Identifies the warning within its source. If empty, the beginning of the text is used. */
  key: string;
  /** Set if the source lists the positions separately. Otherwise they are read from the text. */
  areas?: readonly (readonly LatLng[])[];
  places?: readonly LatLng[];
}

/** Creates a warning from a source's fields. Derives severity and positions from the text, the time from the date. */
export function navWarning({ key, areas, places, ...fields }: WarningFields): NavWarning {
  const fromText = areasAndPlaces(fields.description);
  const hasPositions = Boolean(areas?.length || places?.length);
  const slug = (key || fields.description.slice(0, 60)).toLowerCase().replace(/[^\p{L}\d]+/gu, '-');
  const positionOf = ({ lat, lng }: LatLng) => ({ lat, lng });
  return {
    ...fields,
    id: `${fields.source}-${slug}`,
    severity: classifyWarningSeverity(fields.description || fields.title),
    areas: hasPositions ? (areas ?? []) : fromText.areas.map((corners) => corners.map(positionOf)),
    places: hasPositions ? (places ?? []) : fromText.places.map(positionOf),
    issuedAt: dateTimeIn(fields.dateIssued),
  };
}

/** The keywords of each severity, in English, French and Portuguese, without accents and with their plurals. */
const KEYWORDS: readonly [NavWarningSeverity, RegExp][] = [
  [
    'danger',
    /\b(?:danger(?:ous|eux|euse)?|mine|wreck|epave|unexploded|uxo|firing|gunnery|artillerie|shoot(?:ing)?|tir|missile|rocket|fusee|munition|explosif|(?:m[ae]n|persons?|people|missing) overboard|homme a la mer|homem ao mar|capsiz(?:ed|ing)|chaviree?|socobrad[oa]|piracy|pirate(?:rie)?|pirat(?:a|aria)|perigos?[oa]?|mina|naufragio|destroco|explosivo|tiro|artilharia|foguete|missi(?:l|ei))(?:e?s)?\b/,
  ],
  [
    'warning',
    /\b(?:warning|restricted|prohibited|interdite?|obstruction|cable|pipe(?:line)?|adrift|drifting|a la derive|derivante?|derelict|container|conteneur|shoal(?:ing)?|hauts?[- ]fond|proibid[oa]|interdit[oa]|obstruc(?:ao|oe)|cabo submarino|a deriva|contentor(?:e)?|baixio|hazard(?:ous)?|debris|iceberg(?:ue)?|(?:semi)?submerg(?:ed|ee?)|(?:semis)?submers[oa]|immergee?|lancement|abandon(?:ed|nee?))s?\b/,
  ],
  [
    'caution',
    /\b(?:caution|temporary|temporaire|buoy|bouee|balise|light|feux?|unlit|extinguished|eteinte?|temporari[oa]|boia|farol(?:im)?|luz|apagad[oa])(?:e?s)?\b/,
  ],
];

/** The severity of the most severe keyword in a text. */
export function classifyWarningSeverity(text: string): NavWarningSeverity {
  const plain = withoutAccents(text);
  return KEYWORDS.find(([, pattern]) => pattern.test(plain))?.[0] ?? 'info';
}

const YEAR_IN_NUMBER = /\/(\d{4}|\d\d)$/;

/** Time by which the list is sorted. For a warning with only a year it is 1 July, and without any date 0. */
export function navWarningIssueTime({ issuedAt, messageNumber = '', title }: NavWarning): number {
  if (issuedAt !== null) return issuedAt;
  const year = YEAR_IN_NUMBER.exec(messageNumber)?.[1] ?? /\/(\d{4})\b/.exec(title)?.[1];
  return year ? Date.UTC(Number(year.length === 2 ? `20${year}` : year), 6, 1) : 0;
}

/** Removes the copies of warnings that several sources give, and sorts the rest, the newest first. */
export function dedupeNavWarnings(warnings: readonly NavWarning[]): NavWarning[] {
  const byNumber = new Map<string, NavWarning>();
  const rank = ({ source }: NavWarning) => NAV_WARNING_SOURCES.indexOf(source);
  for (const warning of warnings) {
    const { id, navArea = '', messageNumber } = warning;
    const key = messageNumber ? `${navArea}-${messageNumber}` : id;
    const keptWarning = byNumber.get(key);
    if (!keptWarning || rank(warning) < rank(keptWarning)) byNumber.set(key, warning);
  }
  return [...byNumber.values()].sort((a, b) => navWarningIssueTime(b) - navWarningIssueTime(a));
}
