/** A searchable text, such as a paragraph of a handbook with its heading, or a harbour with all its names. */
export interface TextPassage {
  section: string;
  text: string;
}

export type ScoredPassage<T extends TextPassage = TextPassage> = T & {
  /** Relevance from 0 to 1. With a low score the passage is about something else. */
  score: number;
};

/** Splits a Markdown text into paragraphs, each with the heading above it. */
export function passagesOf(markdown: string): TextPassage[] {
  let section = '';
  return markdown.split(/\r?\n\s*\r?\n/).flatMap((block) => {
    const lines = block.trim().split('\n');
    const heading = /^#+\s+(.*)$/.exec(lines[0] ?? '')?.[1];
    if (heading !== undefined) {
      section = heading.trim();
      lines.shift();
    }
    const text = lines.join('\n').trim();
    return text ? [{ section, text }] : [];
  });
}

/** Stop words: ignored in the search, and used to recognise a text's language. */
const SMALL_WORDS = {
  en: new Set(
    `a about an and any are as at away be boat broken by can could do does estimate failed find for from get give go going had has have
    how i if in into is it its keep know make many me much my now of off on one or our should so some tell than that the their them
    then there these they this to up use used using want was we what when where which who why will with without would you your`.split(
      /\s+/,
    ),
  ),
  fr: new Set(
    `a ai au aux avec avons bateau calculer casse ce cela ces cet cette combien comment connaitre d dans de des determiner doit du elle en est
    estimer et etre fabriquer faire fait faut il ils j je l la le les leur ma mais me mes mon n ne nous on ou panne par pas peut peux
    plus pour pouvoir qu quand que quel quelle quelles quels qui quoi s sa sans savoir se ses si son sont sur ta te tenir tes ton
    trouver tu un une vais vers vos votre vous y`.split(/\s+/),
  ),
};

/** Word endings to cut off. At least four letters stay, so that "steer" isn't shortened. */
const ENDINGS = /(?<=.{4})(?:ings?|ed|es|er|ez|e|s|x)$/;

/** Words of questions, with the word that the emergency handbook uses instead: "how far" becomes "distance". */
const SYNONYMS: Readonly<Record<string, string>> = {
  far: 'distance',
  fast: 'speed',
  lighthouse: 'light',
  navigate: 'steer',
  hit: 'aground',
  leak: 'sinking',
  loin: 'distance',
  couler: 'coule',
  coulons: 'coule',
  prenons: 'prend',
  heurte: 'echoue',
  incendie: 'feu',
  vite: 'vitesse',
  phare: 'feu',
  barrer: 'gouverner',
  diriger: 'gouverner',
  naviguer: 'gouverner',
  orienter: 'gouverner',
  gouvernail: 'safran',
};

/** Removed from questions: the whole handbook is about navigation without a sextant. */
const WITHOUT_SEXTANT = /\b(?:without|sans) (?:an? )?sextant\b/i;

const plainWords = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .match(/[a-z0-9]+/g) ?? [];

/** Search terms of a text: no stop words, accents or endings, so that "steering" finds "steer". */
const wordsOf = (text: string) =>
  plainWords(text)
    .filter((word) => !SMALL_WORDS.en.has(word) && !SMALL_WORDS.fr.has(word))
    .map((word) => SYNONYMS[word] ?? word)
    .map((word) => (word.length > 4 ? word.replace(ENDINGS, '') : word.replace(/s$/, '')));

/** Guesses a text's language by its stop words: 1 is English, -1 French, 0 unknown. */
function englishness(text: string): number {
  const words = plainWords(text);
  const count = (language: keyof typeof SMALL_WORDS) =>
    words.filter((word) => SMALL_WORDS[language].has(word)).length;
  return Math.sign(count('en') - count('fr'));
}

/** Factor on the score of a passage in another language than the question's. */
const FOREIGN_SHARE = 0.8;

interface Indexed<T> {
  passage: T;
  counts: ReadonlyMap<string, number>;
  length: number;
  english: number;
}

function countsOf(words: readonly string[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1);
  return counts;
}

/** Parameters k and b of the BM25 ranking: how fast repetitions of a word stop counting, and how much long passages are damped. */
const SATURATION = 0.4;
const LENGTH_SHARE = 0.5;

export type Search<T extends TextPassage = TextPassage> = (
  query: string,
  maxResults: number,
) => ScoredPassage<T>[];

/**
 * Indexes passages and returns their search function, which ranks by BM25. The rarer a word, the more it counts; one that
 * occurs nowhere counts most, so that a question about something else gets low scores. `unknownShare`, a factor below 1, lowers
 * the weight of words that occur nowhere: for questions in which they may be unimportant, such as a harbour's name in a question
 * about the program.
 */
export function searchIn<T extends TextPassage>(passages: readonly T[], unknownShare = 1): Search<T> {
  const entries = passages.map((passage): Indexed<T> => {
    const words = wordsOf(passage.text);
    // A word counts once in the text, since a table repeats words without saying more about them, and once in the heading.
    const counts = countsOf([...new Set(words), ...new Set(wordsOf(passage.section))]);
    return { passage, counts, length: words.length, english: englishness(passage.text) };
  });
  const averageLength = entries.reduce((sum, { length }) => sum + length, 0) / Math.max(1, entries.length);
  const passageCounts = countsOf(entries.flatMap(({ counts }) => [...counts.keys()]));
  const weight = (word: string) =>
    Math.log(1 + entries.length / (0.5 + (passageCounts.get(word) ?? 0))) *
    (passageCounts.has(word) ? 1 : unknownShare);
  return (query, maxResults) => {
    const queryWords = [...new Set(wordsOf(query.replace(WITHOUT_SEXTANT, '')))].map((word) => ({
      word,
      weight: weight(word),
    }));
    const total = queryWords.reduce((sum, { weight }) => sum + weight, 0);
    const english = englishness(query);
    const scoreOf = ({ counts, length, english: passageEnglish }: Indexed<T>) => {
      const damping = SATURATION * (1 - LENGTH_SHARE + (LENGTH_SHARE * length) / averageLength);
      const sum = queryWords.reduce((sum, { word, weight }) => {
        const count = counts.get(word) ?? 0;
        return sum + (weight * count) / (count + damping);
      }, 0);
      const share = english * passageEnglish < 0 ? FOREIGN_SHARE : 1;
      return total > 0 ? (share * sum) / total : 0;
    };
    return entries
      .map((entry) => ({ ...entry.passage, score: scoreOf(entry) }))
      .filter(({ score }) => score > 0)
      .sort((a, b) => b.score - a.score)
      .slice(0, maxResults);
  };
}
