import { withoutAccents } from '../../../common/withoutAccents';
import type { ContentLanguage } from '../../core/i18n/language';
import { withNoBreakBlanks } from '../../core/i18n/texts';

/** One section of a page of the manual. */
export interface ManualChunk {
  /** "en:weather/30-forecast#swell-and-waves" */
  id: string;
  lang: ContentLanguage;
  /** The feature's folder and the file's name: "weather/30-forecast". */
  page: string;
  pageTitle: string;
  section: string;
  /** The content as one paragraph without markdown. */
  text: string;
  /** The content in markdown. */
  markdown: string;
  /** Other search terms, from a comment below the title: `<!-- noon sight, sextant -->`. */
  alsoCalled: string;
}

const ALSO_CALLED = /^<!-- (.+) -->$/m;

/** "Où est mon bateau ?" becomes "ou-est-mon-bateau". */
export const slug = (text: string) =>
  withoutAccents(text)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/** Joins the lines of each paragraph and list item: `AiMarkdownText` shows each line as a paragraph. */
const unwrapped = (markdown: string) => markdown.replace(/(?<=\S)\n(?= *\S)(?! *(?:[-*]|\d+\.) )/g, ' ');

const plainText = (markdown: string) =>
  markdown
    .replace(/^[-*] /gm, '')
    .replaceAll('**', '')
    .replace(/\s+/g, ' ')
    .trim();

/** Parses the sections of one page. `file` is its path, such as "./weather/manual/30-forecast.en.md". */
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

/** The file's name, which begins with the page's number. */
const fileNameOf = (file: string) => file.slice(file.lastIndexOf('/') + 1);

/** The sections of all pages, in the order of the pages' numbers. */
export const readManual = (pages: Readonly<Record<string, string>>): ManualChunk[] =>
  Object.entries(pages)
    .sort(([a], [b]) => (fileNameOf(a) < fileNameOf(b) ? -1 : 1))
    .flatMap(([file, markdown]) => readManualPage(file, markdown));
