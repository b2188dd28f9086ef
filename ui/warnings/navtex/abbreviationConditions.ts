import { LINKS, NOUNS, OTHER_WORDS } from './abbreviations';

/** The surroundings of a word in a message, in capitals. */
export interface Context {
  /** The word or punctuation mark before it. Blanks, hyphens and slashes are skipped. */
  before: string;
  after: string;
  /** Whether the word is the last one in its line. */
  isLineEnd: boolean;
  isWeather: boolean;
}

const MAX_GAP = 30;

/** The words or punctuation marks before and after a part of a text. */
export function wordsAround(text: string, start: number, end: number) {
  const wordsIn = (part: string) => part.toUpperCase().match(/[\p{L}\d.]*[\p{L}\d]|[^\s/-]/gu) ?? [];
  return {
    before: wordsIn(text.slice(Math.max(0, start - MAX_GAP), start)).at(-1) ?? '',
    after: wordsIn(text.slice(end, end + MAX_GAP))[0] ?? '',
    isLineEnd: /^[^\S\n]*(?:\n|$)/.test(text.slice(end, end + MAX_GAP)),
  };
}

type Condition = (context: Context) => boolean;

const isNumber = (word: string) => /^\d/.test(word);
const isWord = (word: string) => /^[\p{L}\d]/u.test(word);
const isKnown = (word: string) => word in NOUNS || word in LINKS || word in OTHER_WORDS;

/** At the end of a phrase: "SCILLY IS.", but not "LIGHT IS UNLIT". */
const isEndOfPhrase: Condition = ({ before, after }) => isWord(before) && !isWord(after);
/** At the end of a place's name: "IBERIAN PEN MOV", but not "PEN DUICK". */
const isEndOfPlace: Condition = ({ before, after }) => isWord(before) && (!isWord(after) || isKnown(after));
/** "MAY 2026", "UTC MAY", but not "WIND MAY INCREASE". */
const isNearTime: Condition = ({ before, after }) =>
  isNumber(before) || isNumber(after) || /^(?:UTC|Z|GMT)$/.test(before) || /(?:UTC|Z)$/.test(before);
/** Words that can stand beside a day: other days, and "TO" or "EVERY". */
const BESIDE_DAY = /^(?:MON|TUE|WED|THU|FRI|SAT|SUN|TO|AND|ON|EACH|EVERY|UNTIL)$/;
/** Beside a time or other days, or before a forecast: "SAT AND SUN", "SAT: SW 5", but not "SUN GLARE" or "SAT PHONE". */
const isNearDay: Condition = (context) => {
  const { before, after, isWeather } = context;
  return (
    isNearTime(context) ||
    (isWeather && (after === ':' || COMPASS.test(after))) ||
    (BESIDE_DAY.test(before) && (BESIDE_DAY.test(after) || !isWord(after)))
  );
};
const inWeather: Condition = ({ isWeather }) => isWeather;

const COMPASS = /^(?:[NESW]|[NS][EW]|NNE|ENE|ESE|SSE|SSW|WSW|WNW|NNW)$/;
const BEFORE_DIRECTION =
  /^(?:BETWEEN|WND|WINDS?|FCST|FORECAST|VEER|VEERING|BACK|BACKING|BECMG|BECOMING|OR|TO|THEN|MOV|MOVING|FM|FROM|SWELL|SLWY|SLOWLY|RPDY|RAPIDLY|QCKY|DRIFTING)$/;
const AFTER_DIRECTION =
  /^(?:\d.*|OF|OR|TO|PARTS?|COASTS?|QUAD|WINDS?|WND|THEN|BACK|BACKING|VEER|VEERING|BECMG|BECOMING|INCR|INCREASING|DECR|DECREASING|LATER|SOON|FORCE|GALES?|STORM|OCNL|OCCASIONALLY|LOC|LOCALLY|SWELL)$/;
/** Things that a single letter can name: "BUOY N". */
const NAMED_BY_LETTER = /^(?:BUOY|POINT|AREA|MARK|SECTOR|BERTH|LINE|ROUTE|ZONE)$/;

/** Whether a single letter is a direction: "WND N", "N OF", but not "BUOY N". */
export const isDirection = ({ before, after }: Pick<Context, 'before' | 'after'>) =>
  after === 'OF' ||
  (!NAMED_BY_LETTER.test(before) &&
    (COMPASS.test(before) ||
      COMPASS.test(after) ||
      BEFORE_DIRECTION.test(before) ||
      AFTER_DIRECTION.test(after)));

/**
 * Abbreviations that can also be full words, letters or names, each with the condition under which it is the
 * abbreviation.
 */
export const ABBREVIATION_CONDITIONS: Readonly<Record<string, Condition>> = {
  // Elsewhere they are names, or mean a ship ("TS"), a signal ("SIG") or colours ("BW").
  ...Object.fromEntries(
    'BS BW BZ COL GI HL IP NC NI OI OW RA SIG SN TD TS'.split(' ').map((word) => [word, inWeather]),
  ),
  IS: isEndOfPhrase,
  PEN: isEndOfPlace,
  STR: isEndOfPlace,
  CAP: () => false, // "CAP FERRET" is a name
  IF: ({ after, isWeather }) => isWeather && !isWord(after), // "ice free"
  FRONT: ({ before, after, isWeather }) => isWeather && before !== 'IN' && after !== 'OF',
  LIGHT: ({ isWeather }) => !isWeather, // otherwise a light wind
  MET: ({ after }) => !/^(?:OFFICE|EIREANN|MAST)$/.test(after),
  SPLIT: ({ before }) => /^(?:LOW|HIGH|TROUGH|FRONT)$/.test(before), // otherwise the harbour in Croatia
  LOW: ({ before, after, isWeather }) =>
    isNumber(after) ||
    (isWeather &&
      !/^(?:CLOUD|LEVEL|SEA|SWELL|TEMP|TIDE|VIS|WATER|WAVE)/.test(after) &&
      !/^(?:SEA|SWELL|VIS|WAVE)/.test(before)),
  HIGH: ({ after }) => isNumber(after),
  // "over Biscay", but not "GALE OVER SOON", which has ended, or "OVER 40 KT". The next line can begin with another area.
  OVER: ({ after, isLineEnd }) =>
    !isLineEnd && isWord(after) && !isNumber(after) && !isKnown(after) && !COMPASS.test(after),
  MAY: isNearTime,
  MAR: isNearTime,
  SAT: isNearDay,
  SUN: (context) => context.after === ':' || isNearDay(context),
  BACK: ({ after }) => COMPASS.test(after) || after === 'TO',
  LONG: ({ after }) => isNumber(after) || after === ':',
  EST: ({ before }) => !isNumber(before),
};
