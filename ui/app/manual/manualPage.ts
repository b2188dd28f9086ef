import { withoutAccents } from '../../../common/withoutAccents';
import type { ContentLanguage } from '../../core/i18n/language';

/** One section of a page of the manual. */
export interface ManualChunk {
  /** "en:weather/30-forecast#see-the-wind-along-your-route" */
  id: string;
  lang: ContentLanguage;
  /** The feature's folder and the file's name: "weather/30-forecast". */
  page: string;
  pageTitle: string;
  section: string;
  /** In one paragraph, without any marks. */
  text: string;
  /** As it was written, without its title. */
  markdown: string;
  /** Sailors' other words for it. They are for the search alone: a comment below the title, `<!-- noon sight, sextant -->`. */
  alsoCalled: string;
}

const ALSO_CALLED = /^<!-- (.+) -->$/m;

/** In small letters without accents, with a hyphen between words. */
export const slug = (text: string) =>
  withoutAccents(text)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/** Each paragraph, step and list entry on one line, as the screen wants them. */
const unwrapped = (markdown: string) => markdown.replace(/(?<=\S)\n(?= *\S)(?! *(?:[-*]|\d+\.) )/g, ' ');

/** French marks stay on the line of their words. */
const withNoBreakBlanks = (text: string) => text.replace(/(?<=«) | (?=[»:;!?])/g, '\u00a0');

const plainText = (markdown: string) =>
  markdown
    .replace(/^[-*] /gm, '')
    .replaceAll('**', '')
    .replace(/\s+/g, ' ')
    .trim();

/** The sections of one page. The file is "./weather/manual/30-forecast.en.md". */
export function readManualPage(file: string, markdown: string): ManualChunk[] {
  const [, folder, name, lang] = /([^/]+)\/manual\/([^/]+)\.(en|fr)\.md$/.exec(file) ?? [];
  const page = `${folder}/${name}`;
  const [head = '', ...sections] = markdown.split(/^## /m);
  const pageTitle = head.replace(/^# /, '').trim();
  return sections.map((part) => {
    const [section = '', ...lines] = part.split('\n');
    const written = lines.join('\n');
    const content = withNoBreakBlanks(unwrapped(written.replace(ALSO_CALLED, '').trim()));
    return {
      id: `${lang}:${page}#${slug(section)}`,
      lang: lang as ContentLanguage,
      page,
      pageTitle,
      section: section.trim(),
      text: plainText(content),
      markdown: content,
      alsoCalled: ALSO_CALLED.exec(written)?.[1] ?? '',
    };
  });
}

const numberOf = (file: string) => file.slice(file.lastIndexOf('/') + 1);

/** All pages in the order of their numbers, whichever folders they lie in. */
export const readManual = (pages: Readonly<Record<string, string>>): ManualChunk[] =>
  Object.entries(pages)
    .sort(([a], [b]) => (numberOf(a) < numberOf(b) ? -1 : 1))
    .flatMap(([file, markdown]) => readManualPage(file, markdown));
