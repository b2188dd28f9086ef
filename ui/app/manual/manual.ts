import { searchIn } from '../../../common/searchPassages';
import type { ContentLanguage } from '../../core/i18n/language';
import { type ManualChunk, readManual, slug } from './manualPage';

const PAGES = {
  en: () => import('./englishPages'),
  fr: () => import('./frenchPages'),
};

/** All sections of the manual. Its pages are loaded with the first call. */
export const loadManual = async (language: ContentLanguage): Promise<ManualChunk[]> =>
  readManual((await PAGES[language]()).pages);

/** Stop words: they are in many questions, but say nothing about their subject. */
const STOP_WORDS =
  /\b(?:works?|show|see|explain|program|brivanta|wants?|needs?|like|put|please|fonctionne|marche|montre(?:-moi|r)?|voir|expliquer?|programme|logiciel|veux|voudrais|aimerais|besoin|mettre)\b|ça\b/gi;

/** Sections with a lower score aren't about the question. */
const MIN_SCORE = 0.2;
/** Sections must have at least this share of the best one's score. */
const MIN_SHARE_OF_BEST = 0.5;

type ManualSearch = (query: string, limit: number) => ManualChunk[];

/** The weight of query words that the manual doesn't contain. Low, because many are names of places and boats. */
const UNKNOWN_SHARE = 0.25;

/**
 * Creates the search index. A section's score is the mean of two scores: that of its whole text, and the best one of its title
 * and its other search terms.
 */
function searchSections(chunks: readonly ManualChunk[]): ManualSearch {
  const titles = chunks.flatMap((chunk) =>
    [chunk.section, ...chunk.alsoCalled.split(', ')].map((text) => ({ chunk, section: '', text })),
  );
  const inTitles = searchIn(titles, UNKNOWN_SHARE);
  const inAll = searchIn(
    chunks.map((chunk) => ({
      chunk,
      section: chunk.pageTitle,
      text: `${chunk.section} ${chunk.alsoCalled} ${chunk.text}`,
    })),
    UNKNOWN_SHARE,
  );
  return (query, limit) => {
    const titleScores = new Map<ManualChunk, number>();
    for (const { chunk, score } of inTitles(query, titles.length))
      titleScores.set(chunk, Math.max(score, titleScores.get(chunk) ?? 0));
    const matches = inAll(query, chunks.length)
      .map(({ chunk, score }) => ({ chunk, score: (score + (titleScores.get(chunk) ?? 0)) / 2 }))
      .sort((a, b) => b.score - a.score);
    const minScore = Math.max(MIN_SCORE, MIN_SHARE_OF_BEST * (matches[0]?.score ?? 0));
    return matches
      .slice(0, limit)
      .filter(({ score }) => score >= minScore)
      .map(({ chunk }) => chunk);
  };
}

/**
 * Whether a title begins with the question. The last resort for questions such as "Where is my boat?", whose words are all too
 * common for the index.
 */
const beginsWith = (title: string, question: string) =>
  /\S\s+\S/.test(question) && slug(title).startsWith(slug(question));

/** Cache of the search index for each language. */
const searches: Partial<Record<ContentLanguage, ManualSearch>> = {};

/** The sections that match a question best, the best first; none if the manual says nothing about it. */
export async function searchManual(
  query: string,
  language: ContentLanguage,
  limit = 4,
): Promise<ManualChunk[]> {
  const chunks = await loadManual(language);
  searches[language] ??= searchSections(chunks);
  const matches = searches[language](query.replace(STOP_WORDS, ' '), limit);
  if (matches.length > 0) return matches;
  return chunks.filter(({ section }) => beginsWith(section, query)).slice(0, limit);
}

const MANUAL_EXCERPT_MAX_CHARS = 700;

const HEADINGS = {
  en: '## Official documentation excerpts (use these to answer accurately; never invent a menu or option absent from them)',
  fr: "## Extraits de la documentation officielle (sers-t'en pour répondre avec précision ; n'invente jamais de menu ou d'option absent de ces extraits)",
};

/** Shortens a text to the maximum length, at the end of a word. */
function excerpt(text: string): string {
  if (text.length <= MANUAL_EXCERPT_MAX_CHARS) return text;
  return `${text.slice(0, MANUAL_EXCERPT_MAX_CHARS).replace(/\s+\S*$/, '')}…`;
}

/** The manual's sections on a question, for a language model's prompt; empty if there are none. */
export async function formatManualExcerpts(
  query: string,
  language: ContentLanguage,
  limit = 4,
): Promise<string> {
  const chunks = await searchManual(query, language, limit);
  if (chunks.length === 0) return '';
  const excerpts = chunks.map(
    ({ pageTitle, section, text }) => `### ${pageTitle} › ${section}\n${excerpt(text)}`,
  );
  return [HEADINGS[language], ...excerpts].join('\n\n');
}
