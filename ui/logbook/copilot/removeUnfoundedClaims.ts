import { callsCalm, deniesDangers, NEGATED, word } from '../../routing/words/verdictInWords';

const PRAISE = [
  'good|fine|great|excellent|ideal|perfect|favou?rable|stable|steady|safe|calm|normal|ok|okay|benign|manageable',
  'comfortable|settled|clear|pleasant|smooth|healthy|well|quiet|under control|in order|as expected',
  'bonne?s?|bien|excellente?s?|idéale?s?|parfaite?s?|favorables?|stables?|sûre?s?|calmes?|normale?s?|normaux',
  'maniables?|confortables?|agréables?|sereine?s?|tranquilles?|rassurante?s?|sous contrôle|en ordre',
].join('|');
const VERBS =
  'is|are|looks?|seems?|appears?|remains?|stays|est|sont|va|vont|semblent?|paraît|paraissent|restent?|demeurent?';
const SUBJECTS = 'all|everything|conditions?|weather|sailing|systems?|tout|météo|temps|navigation';
const CONCERNS =
  'concerns?|worr(?:y|ies)|problems?|issues?|risks?|threats?|alerts?|anomal(?:y|ies)|soucis?|problèmes?|risques?|menaces?|alertes?|anomalies?|inquiétudes?';

const PRAISE_PATTERNS = [
  word(`(?:${VERBS})(?: \\p{L}+){0,3} (?:${PRAISE})`, 'iu'),
  word(`(?:${SUBJECTS})(?: \\p{L}+)? (?:${PRAISE})|(?:${PRAISE}) (?:${SUBJECTS})`, 'iu'),
];
const SLEEP = word(
  '(?:can|may|pouvez|peux)(?: \\p{L}+){0,2} (?:sleep|rest|relax|dormir|reposer)|go to sleep|allez dormir',
  'iu',
);
/** Words that reverse praise: "is becoming less stable". */
const WEAKENED = word('less|hardly|barely|too|anything|moins|peu|guère|trop', 'iu');
const NO_CONCERN = word(
  `(?:no|without|not see any|aucune?|pas de|pas d[’']|sans)(?: ?\\p{L}+){0,2}? ?(?:${CONCERNS})|nothing (?:to worry|unusual|wrong)|rien (?:à signaler|d[’']\\p{L}+)`,
  'iu',
);

/** Whether a clause of the text matches a pattern without a negation before the match. */
const matchesUnnegated = (text: string, patterns: readonly RegExp[]): boolean =>
  text.split(/[,;:()]/).some((clause) =>
    patterns.some((pattern) => {
      const match = pattern.exec(clause);
      const upToMatch = clause.slice(0, (match?.index ?? 0) + (match?.[0].length ?? 0));
      return match !== null && !NEGATED.test(upToMatch) && !WEAKENED.test(upToMatch);
    }),
  );

/** Whether a sentence calls the conditions good. */
const reassures = (text: string): boolean =>
  /nominal/i.test(text) ||
  NO_CONCERN.test(text) ||
  callsCalm(text) ||
  matchesUnnegated(text, PRAISE_PATTERNS);

/** Whether a sentence denies dangers or lets the crew sleep. The measurements show neither rocks nor ships. */
const claimsSafety = (text: string): boolean => deniesDangers(text) || matchesUnnegated(text, [SLEEP]);

/**
 * Removes sentences from a language model's text that the measurements don't support. The text may call conditions good only if
 * the rules in `ruleBasedAdvice.ts` do so too (`isNominal`).
 */
export function removeUnfoundedClaims(text: string, isNominal: boolean): string {
  const sentences = text.split(/(?<=[.!?…]\**\s)|(?<=\n)/);
  return sentences
    .filter((sentence) => {
      const plain = sentence.replaceAll('*', '');
      return !claimsSafety(plain) && (isNominal || !reassures(plain));
    })
    .join('')
    .trim();
}
