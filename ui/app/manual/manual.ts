import { searchIn } from '../../../common/searchPassages';
import type { ContentLanguage } from '../../core/i18n/language';
import { type ManualChunk, readManual, slug } from './manualPage';

const PAGES = {
  en: () => import('./englishPages'),
  fr: () => import('./frenchPages'),
};

/** Loaded when it is first asked for. */
export const loadManual = async (language: ContentLanguage): Promise<ManualChunk[]> =>
  readManual((await PAGES[language]()).pages);

/** Words of a question about the program, which say nothing of what it is about. */
const ASKING =
  /\b(?:works?|show|see|explain|program|brivanta|wants?|needs?|like|put|please|fonctionne|marche|montre(?:-moi|r)?|voir|expliquer?|programme|logiciel|veux|voudrais|aimerais|besoin|mettre)\b|ça\b/gi;

/** Up to here a section is about something else. */
const UNRELATED = 0.2;
/** Beside one that answers the question, what only touches it is in the way. */
const LEAST_OF_BEST = 0.5;

type ManualSearch = (query: string, limit: number) => ManualChunk[];

/** Names of places and boats are in many questions and in no answer. */
const UNKNOWN_SHARE = 0.25;

/** A title says best what a section is about: the one nearest to the question counts as much as all of the section's words. */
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
    const best = new Map<ManualChunk, number>();
    for (const { chunk, score } of inTitles(query, titles.length))
      best.set(chunk, Math.max(score, best.get(chunk) ?? 0));
    const found = inAll(query, chunks.length)
      .map(({ chunk, score }) => ({ chunk, score: (score + (best.get(chunk) ?? 0)) / 2 }))
      .sort((a, b) => b.score - a.score);
    const least = Math.max(UNRELATED, LEAST_OF_BEST * (found[0]?.score ?? 0));
    return found
      .slice(0, limit)
      .filter(({ score }) => score >= least)
      .map(({ chunk }) => chunk);
  };
}

/** For "Where is my boat?", whose words are all too common to be searched. */
const beginsWith = (title: string, question: string) =>
  /\S\s+\S/.test(question) && slug(title).startsWith(slug(question));

const searches: Partial<Record<ContentLanguage, ManualSearch>> = {};

/** The sections that answer a question best, the best first; none when the manual doesn't speak of it. */
export async function searchManual(
  query: string,
  language: ContentLanguage,
  limit = 4,
): Promise<ManualChunk[]> {
  const chunks = await loadManual(language);
  searches[language] ??= searchSections(chunks);
  const found = searches[language](query.replace(ASKING, ' '), limit);
  return found.length > 0
    ? found
    : chunks.filter(({ section }) => beginsWith(section, query)).slice(0, limit);
}

const MANUAL_EXCERPT_MAX_CHARS = 700;

const HEADINGS = {
  en: '## Official documentation excerpts (use these to answer accurately; never invent a menu or option absent from them)',
  fr: "## Extraits de la documentation officielle (sers-t'en pour répondre avec précision ; n'invente jamais de menu ou d'option absent de ces extraits)",
};

/** Cut at a word's end. */
function excerpt(text: string): string {
  if (text.length <= MANUAL_EXCERPT_MAX_CHARS) return text;
  return `${text.slice(0, MANUAL_EXCERPT_MAX_CHARS).replace(/\s+\S*$/, '')}…`;
}

/** What a language model is to know of the manual for a question; empty when the manual doesn't speak of it. */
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
