import { callsCalm, deniesDangers, NEGATED, word } from '../../routing/words/verdictInWords';

const GOOD = [
  'good|fine|great|excellent|ideal|perfect|favou?rable|stable|steady|safe|calm|normal|ok|okay|benign|manageable',
  'comfortable|settled|clear|pleasant|smooth|healthy|well|quiet|under control|in order|as expected',
  'bonne?s?|bien|excellente?s?|idéale?s?|parfaite?s?|favorables?|stables?|sûre?s?|calmes?|normale?s?|normaux',
  'maniables?|confortables?|agréables?|sereine?s?|tranquilles?|rassurante?s?|sous contrôle|en ordre',
].join('|');
const IS =
  'is|are|looks?|seems?|appears?|remains?|stays|est|sont|va|vont|semblent?|paraît|paraissent|restent?|demeurent?';
const ALL = 'all|everything|conditions?|weather|sailing|systems?|tout|météo|temps|navigation';
const HARM =
  'concerns?|worr(?:y|ies)|problems?|issues?|risks?|threats?|alerts?|anomal(?:y|ies)|soucis?|problèmes?|risques?|menaces?|alertes?|anomalies?|inquiétudes?';

const CALLED_GOOD = [
  word(`(?:${IS})(?: \\p{L}+){0,3} (?:${GOOD})`, 'iu'),
  word(`(?:${ALL})(?: \\p{L}+)? (?:${GOOD})|(?:${GOOD}) (?:${ALL})`, 'iu'),
];
const SLEEP = word(
  '(?:can|may|pouvez|peux)(?: \\p{L}+){0,2} (?:sleep|rest|relax|dormir|reposer)|go to sleep|allez dormir',
  'iu',
);
/** They turn a praise round, as in "is becoming less stable". */
const WEAKENED = word('less|hardly|barely|too|anything|moins|peu|guère|trop', 'iu');
const HARMLESS = word(
  `(?:no|without|not see any|aucune?|pas de|pas d[’']|sans)(?: ?\\p{L}+){0,2}? ?(?:${HARM})|nothing (?:to worry|unusual|wrong)|rien (?:à signaler|d[’']\\p{L}+)`,
  'iu',
);

const says = (text: string, patterns: readonly RegExp[]): boolean =>
  text.split(/[,;:()]/).some((clause) =>
    patterns.some((pattern) => {
      const found = pattern.exec(clause);
      const upToIt = clause.slice(0, (found?.index ?? 0) + (found?.[0].length ?? 0));
      return found !== null && !NEGATED.test(upToIt) && !WEAKENED.test(upToIt);
    }),
  );

/** Whether a sentence calls conditions good. */
const reassures = (text: string): boolean =>
  /nominal/i.test(text) || HARMLESS.test(text) || callsCalm(text) || says(text, CALLED_GOOD);

/** Whether it tells what the instruments can't know: neither rocks nor ships are among them. */
const endsTheWatch = (text: string): boolean => deniesDangers(text) || says(text, [SLEEP]);

/**
 * A language model's text without the sentences that nobody may rely on. Good it may call conditions only where the
 * program's own rules do.
 */
export function carefulWords(text: string, isNominal: boolean): string {
  const sentences = text.split(/(?<=[.!?…]\**\s)|(?<=\n)/);
  return sentences
    .filter((sentence) => {
      const plain = sentence.replaceAll('*', '');
      return !endsTheWatch(plain) && (isNominal || !reassures(plain));
    })
    .join('')
    .trim();
}
