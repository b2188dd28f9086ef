/** A text that can be searched: a paragraph of a handbook under its heading, or all words for a harbour. */
export interface Passage {
  section: string;
  text: string;
}

export type Found<T extends Passage = Passage> = T & {
  /** From 0 to 1: how much of the question the passage speaks of. Up to 0.3 it is about something else. */
  score: number;
};

/** The paragraphs of a Markdown text. */
export function passagesOf(markdown: string): Passage[] {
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

/** Small words, by which the language is known. What is asked isn't in them. */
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

/** What stays has four letters, or "steer" would lose its own. */
const ENDINGS = /(?<=.{4})(?:ings?|ed|es|er|ez|e|s|x)$/;

/** What people ask for by another word than the handbook's: how far something is, for one, is its distance. */
const SAME: Readonly<Record<string, string>> = {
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

/** The whole handbook does without it. */
const WITHOUT_SEXTANT = /\b(?:without|sans) (?:an? )?sextant\b/i;

const plainWords = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .match(/[a-z0-9]+/g) ?? [];

/** Words without accents and endings, so that "steering" finds "steer". */
const wordsOf = (text: string) =>
  plainWords(text)
    .filter((word) => !SMALL_WORDS.en.has(word) && !SMALL_WORDS.fr.has(word))
    .map((word) => SAME[word] ?? word)
    .map((word) => (word.length > 4 ? word.replace(ENDINGS, '') : word.replace(/s$/, '')));

/** Above 0 for English, below for French. */
function englishness(text: string): number {
  const words = plainWords(text);
  const count = (language: keyof typeof SMALL_WORDS) =>
    words.filter((word) => SMALL_WORDS[language].has(word)).length;
  return Math.sign(count('en') - count('fr'));
}

/** What a passage in the other language is worth. */
const FOREIGN_SHARE = 0.8;

interface Indexed<T> {
  passage: T;
  counts: ReadonlyMap<string, number>;
  length: number;
  english: number;
}

function counted(words: readonly string[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1);
  return counts;
}

/** How fast more of the same word stops counting, and how much long passages are held back. */
const SATURATION = 0.4;
const LENGTH_SHARE = 0.5;

export type Search<T extends Passage = Passage> = (query: string, most: number) => Found<T>[];

/**
 * Looks for passages that speak of a question. The rarer a word, the more it counts; one that occurs nowhere counts most,
 * unless `unknownShare` takes it for a mere detail, as the harbour's name in a question about the program.
 */
export function searchIn<T extends Passage>(passages: readonly T[], unknownShare = 1): Search<T> {
  const all = passages.map((passage): Indexed<T> => {
    const words = wordsOf(passage.text);
    // Once is enough in a text: a table that repeats a word says no more about it. In a heading it counts again.
    const counts = counted([...new Set(words), ...new Set(wordsOf(passage.section))]);
    return { passage, counts, length: words.length, english: englishness(passage.text) };
  });
  const usual = all.reduce((sum, { length }) => sum + length, 0) / Math.max(1, all.length);
  const occurs = counted(all.flatMap(({ counts }) => [...counts.keys()]));
  const weight = (word: string) =>
    Math.log(1 + all.length / (0.5 + (occurs.get(word) ?? 0))) * (occurs.has(word) ? 1 : unknownShare);
  return (query, most) => {
    const asked = [...new Set(wordsOf(query.replace(WITHOUT_SEXTANT, '')))].map((word) => ({
      word,
      weight: weight(word),
    }));
    const total = asked.reduce((sum, { weight }) => sum + weight, 0);
    const english = englishness(query);
    const scoreOf = ({ counts, length, english: passageEnglish }: Indexed<T>) => {
      const held = SATURATION * (1 - LENGTH_SHARE + (LENGTH_SHARE * length) / usual);
      const sum = asked.reduce((sum, { word, weight }) => {
        const count = counts.get(word) ?? 0;
        return sum + (weight * count) / (count + held);
      }, 0);
      const share = english * passageEnglish < 0 ? FOREIGN_SHARE : 1;
      return total > 0 ? (share * sum) / total : 0;
    };
    return all
      .map((one) => ({ ...one.passage, score: scoreOf(one) }))
      .filter(({ score }) => score > 0)
      .sort((a, b) => b.score - a.score)
      .slice(0, most);
  };
}
