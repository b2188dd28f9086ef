import type { DepartureVerdict } from '../verdicts';

// Checks of the language model's texts: which verdict they give, and whether they claim what the model can't know.

/** A pattern for whole words, also with accented letters, which `\b` doesn't support. */
export const word = (alternatives: string, flags = 'u') =>
  new RegExp(`(?<![\\p{L}\\p{N}])(?:${alternatives})(?![\\p{L}\\p{N}])`, flags);

/**
 * Patterns of the verdicts, the most careful first. Verdicts count only in capitals, with
 * two exceptions: "no go" matches in any spelling, and "Go" matches because it can begin a sentence.
 */
const WORDS: readonly [DepartureVerdict, RegExp][] = [
  ['WAIT', word('(?:NO|NOT|PAS|PAS DE)[\\s*-]+GO', 'iu')],
  ['WAIT', word('WAIT|ATTENTE|ATTENDRE|ATTENDEZ')],
  ['CAUTION', word('CAUTION|PRUDENCE')],
  ['GO', word('G[Oo]')],
];

/** The most careful verdict that a text contains; null if there is none. */
export const verdictInWords = (text: string): DepartureVerdict | null =>
  WORDS.find(([, pattern]) => pattern.test(text))?.[0] ?? null;

/** Phrases that tell the crew to leave, including those that say that no waiting or caution is needed. */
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
/** Words that negate what follows, or make it conditional. */
export const NEGATED = word(
  "not|\\p{L}+n[’']t|cannot|never|no|nor|than|until|unless|if|when|once|before|whether|ne|n|pas|jamais|ni|aucun|non|sans|si|s|quand|avant|dès|lorsque",
  'iu',
);

/** Whether a clause of the text matches a pattern without a negation before it. */
const hasClauseMatching = (text: string, patterns: readonly RegExp[]): boolean =>
  text
    .replaceAll('*', '')
    .split(/[.,;:!?()\n]/)
    .some((clause) =>
      patterns.some((pattern) => {
        const match = pattern.exec(clause);
        return match !== null && !NEGATED.test(clause.slice(0, match.index));
      }),
    );

/**
 * Whether a text tells the crew to leave, whatever verdict it contains. A bold "go" counts as the verdict in any
 * spelling.
 */
export const tellsToLeave = (text: string): boolean =>
  hasClauseMatching(text.replace(/\*\*go\*\*/gi, 'GO'), [GO, LEAVE]);

const CALM = word(
  '(?:is|are|be|stays?|remains?|est|sont|sera|reste) (?:\\p{L}+ )?(?:calme?s?|flat|light|faibles?|belle)|(?:calm|flat) seas?|light winds?|mer (?:calme|belle)|vents? (?:faibles?|légers?)',
  'iu',
);

/** Whether a text calls wind or sea calm. Used to reject texts about unknown weather. */
export const callsCalm = (text: string): boolean => hasClauseMatching(text, [CALM]);

const NO_DANGERS = word(
  [
    '(?:no|without|free (?:of|from)|clear of)(?: \\p{L}+)? (?:dangers?|hazards?|rocks|shoals|obstacles|obstructions)',
    '(?:aucune?|pas de|sans|ni)(?: \\p{L}+)? (?:dangers?|écueils?|roches?|hauts?-fonds?|obstacles?)',
  ].join('|'),
  'iu',
);

/**
 * Whether a text claims that there are no dangers on the way. The language model can't know that, so such a text is
 * rejected.
 */
export const deniesDangers = (text: string): boolean => NO_DANGERS.test(text.replaceAll('*', ''));

/**
 * Whether a text gives the program's own verdict, neither a bolder nor a more careful one. While it is still being written
 * (`isWhole` is false), it may lack a verdict.
 */
export function isAsCareful(text: string, judged: DepartureVerdict, isWhole: boolean): boolean {
  if (deniesDangers(text) || (judged !== 'GO' && tellsToLeave(text))) return false;
  const advised = verdictInWords(text);
  return advised ? advised === judged : !isWhole || judged === 'GO';
}
