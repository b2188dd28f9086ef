import { type Search, searchIn } from '../../../common/searchPassages';
import type { ContentLanguage } from '../../core/i18n/language';
import { type ManualChunk, readManual } from './manualPage';

const PAGES = {
  en: () => import('./englishPages'),
  fr: () => import('./frenchPages'),
};

/** Loaded when it is first asked for. */
export const loadManual = async (language: ContentLanguage): Promise<ManualChunk[]> =>
  readManual((await PAGES[language]()).pages);

/** Words of a question about the program, which say nothing of what it is about. */
const ASKING =
  /\b(?:work|works|show|see|explain|program|brivanta|fonctionne|marche|montrer?|montre-moi|voir|expliquer?|programme)\b/gi;

/** Up to here a section is about something else. */
const UNRELATED = 0.3;

type ManualSearch = Search<ManualChunk>;
const searches: Partial<Record<ContentLanguage, ManualSearch>> = {};

async function searchOf(language: ContentLanguage): Promise<ManualSearch> {
  const known = searches[language];
  if (known) return known;
  const chunks = await loadManual(language);
  // A section's own title counts twice, its page's once more than the text.
  const search = searchIn(
    chunks.map((chunk) => ({
      chunk,
      section: `${chunk.pageTitle} ${chunk.section}`,
      text: `${chunk.section} ${chunk.text}`,
    })),
  );
  const made: ManualSearch = (query, most) =>
    search(query, most).map(({ chunk, score }) => ({ ...chunk, score }));
  searches[language] = made;
  return made;
}

/** The sections that answer a question best, the best first; none when the manual doesn't speak of it. */
export async function searchManual(
  query: string,
  language: ContentLanguage,
  limit = 4,
): Promise<ManualChunk[]> {
  const search = await searchOf(language);
  return search(query.replace(ASKING, ' '), limit).filter(({ score }) => score > UNRELATED);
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
