import type { DepartureVerdict } from '../verdicts';

/** Finds whole words, in whatever letters. */
export const word = (words: string, flags = 'u') =>
  new RegExp(`(?<![\\p{L}\\p{N}])(?:${words})(?![\\p{L}\\p{N}])`, flags);

/** The most careful first. A verdict is written in capitals, a "go" can also begin a sentence. */
const WORDS: readonly [DepartureVerdict, RegExp][] = [
  ['WAIT', word('(?:NO|NOT|PAS|PAS DE)[\\s*-]+GO', 'iu')],
  ['WAIT', word('WAIT|ATTENTE|ATTENDRE|ATTENDEZ')],
  ['CAUTION', word('CAUTION|PRUDENCE')],
  ['GO', word('G[Oo]')],
];

/** What a text advises: of several verdicts in it the most careful. Null without one. */
export const verdictInWords = (text: string): DepartureVerdict | null =>
  WORDS.find(([, pattern]) => pattern.test(text))?.[0] ?? null;

/** Leave to go, in other words than the verdict's; a warning that is called needless is one, too. */
const LEAVE = word(
  [
    'good to go|safe to (?:go|leave|sail|depart)|clear(?:ed)? to (?:go|leave|sail|depart)|set sail',
    '(?:can|may|should)(?: \\p{L}+ly)? (?:go|leave|sail|depart)|(?:go|leave|depart) (?:now|today|at once|as planned|(?:immediately|right away|ahead)(?! (?:after|once|when)))',
    '(?:recommend|advise|suggest) (?:leaving|departing) (?:now|today|immediately)',
    "wait(?:ing)? is(?: not|n[’']t) (?:needed|necessary|required)|no wait(?:ing)? is (?:needed|necessary|required)",
    'no (?:need|reason) (?:for caution|to wait)|feu vert|bon pour (?:le départ|partir)',
    '(?:pouvez|peut|peux)(?: \\p{L}+)? (?:partir|appareiller)|partez|appareillez|larguez',
    "allez[- ]y|(?:recommande|conseille) de partir (?:maintenant|immédiatement|aujourd[’']hui)|(?:attente|prudence) inutile",
    "(?:pas besoin|inutile) (?:de prudence|d[’']attendre)",
  ].join('|'),
  'iu',
);
const GO = word('GO');
/** Before it, they deny it or tie it to a condition. */
export const DENIED = word(
  "not|\\p{L}+n[’']t|cannot|never|no|nor|than|until|unless|if|when|once|before|whether|ne|n|pas|jamais|ni|aucun|non|sans|si|s|quand|avant|dès|lorsque",
  'iu',
);

/** Whether a text says one of these things without denying it. */
const says = (text: string, patterns: readonly RegExp[]): boolean =>
  text
    .replaceAll('*', '')
    .split(/[.,;:!?()\n]/)
    .some((clause) =>
      patterns.some((pattern) => {
        const found = pattern.exec(clause);
        return found !== null && !DENIED.test(clause.slice(0, found.index));
      }),
    );

/** Whether a text tells the crew to leave, whatever verdict it names. */
export const tellsToLeave = (text: string): boolean => says(text.replace(/\*\*go\*\*/gi, 'GO'), [GO, LEAVE]); // in bold it is the verdict, however it is written

const CALM = word(
  '(?:is|are|be|stays?|remains?|est|sont|sera|reste) (?:\\p{L}+ )?(?:calme?s?|flat|light|faibles?|belle)|(?:calm|flat) seas?|light winds?|mer (?:calme|belle)|vents? (?:faibles?|légers?)',
  'iu',
);

/** Whether a text calls wind or sea calm: a lie wherever nothing is known of them. */
export const callsCalm = (text: string): boolean => says(text, [CALM]);

const NO_DANGERS = word(
  [
    '(?:no|without|free (?:of|from)|clear of)(?: \\p{L}+)? (?:dangers?|hazards?|rocks|shoals|obstacles|obstructions)',
    '(?:aucune?|pas de|sans|ni)(?: \\p{L}+)? (?:dangers?|écueils?|roches?|hauts?-fonds?|obstacles?)',
  ].join('|'),
  'iu',
);

/** Whether a text calls the way free of dangers. Nobody has looked for them. */
export const deniesDangers = (text: string): boolean => NO_DANGERS.test(text.replaceAll('*', ''));

const CARE: Record<DepartureVerdict, number> = { GO: 0, CAUTION: 1, WAIT: 2 };

export const isMoreCareful = (one: DepartureVerdict, other: DepartureVerdict) => CARE[one] > CARE[other];

/** A text can make the verdict more careful, never less. */
export const shownVerdict = (judged: DepartureVerdict, advised: DepartureVerdict | null): DepartureVerdict =>
  advised && isMoreCareful(advised, judged) ? advised : judged;

/** A text may advise more caution than the figures, never less. While it is being written its verdict may be still to come. */
export function isAsCareful(text: string, judged: DepartureVerdict, isWhole: boolean): boolean {
  if (deniesDangers(text) || (judged !== 'GO' && tellsToLeave(text))) return false;
  const advised = verdictInWords(text);
  return advised ? !isMoreCareful(judged, advised) : !isWhole || judged === 'GO';
}
