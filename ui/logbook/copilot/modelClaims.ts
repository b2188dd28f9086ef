import { callsCalm, DENIED, deniesDangers, word } from '../../routing/words/verdictInWords';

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
  word('(?:can|may|pouvez|peux)(?: \\p{L}+)? (?:sleep|rest|relax|dormir|reposer)', 'iu'),
];
/** They turn a praise round, as in "is becoming less stable". */
const WEAKENED = word('less|hardly|barely|too|anything|moins|peu|guère|trop', 'iu');
const HARMLESS = word(
  `(?:no|without|not see any|aucune?|pas de|pas d[’']|sans)(?: ?\\p{L}+){0,2}? ?(?:${HARM})|nothing (?:to worry|unusual|wrong)|rien (?:à signaler|d[’']\\p{L}+)`,
  'iu',
);

/** Whether a sentence calls conditions good. */
function reassures(sentence: string): boolean {
  const text = sentence.replaceAll('*', '');
  if (/nominal/i.test(text) || HARMLESS.test(text) || callsCalm(text)) return true;
  return text.split(/[,;:()]/).some((clause) =>
    CALLED_GOOD.some((pattern) => {
      const found = pattern.exec(clause);
      const upToIt = clause.slice(0, (found?.index ?? 0) + (found?.[0].length ?? 0));
      return found !== null && !DENIED.test(upToIt) && !WEAKENED.test(upToIt);
    }),
  );
}

/**
 * A language model's text without the sentences that nobody may rely on. That there are no dangers it can't know, and good
 * it may call conditions only where the program's own rules do.
 */
export function carefulWords(text: string, isNominal: boolean): string {
  const sentences = text.split(/(?<=[.!?…]\**\s)|(?<=\n)/);
  return sentences
    .filter((sentence) => !deniesDangers(sentence) && (isNominal || !reassures(sentence)))
    .join('')
    .trim();
}
