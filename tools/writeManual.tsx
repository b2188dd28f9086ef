import { Fragment } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { pages as english } from '../ui/app/manual/englishPages';
import { pages as french } from '../ui/app/manual/frenchPages';
import { type ManualChunk, readManual } from '../ui/app/manual/manualPage';
import type { ContentLanguage } from '../ui/core/i18n/language';
import { inlinePieces, type MarkdownLine, markdownLines } from '../ui/core/kit/markdownLines';

/** Titles of the manual's parts, by the first digit of their pages' numbers. */
const PARTS: Readonly<Record<string, Readonly<Record<ContentLanguage, string>>>> = {
  0: { en: 'To begin with', fr: 'Pour commencer' },
  1: { en: 'The chart', fr: 'La carte' },
  2: { en: 'Routes and passages', fr: 'Routes et traversées' },
  3: { en: 'Weather', fr: 'Météo' },
  4: { en: 'Tides, currents and the sea', fr: 'Marées, courants et mer' },
  5: { en: 'Under way', fr: 'En route' },
  6: { en: 'Safety', fr: 'Sécurité' },
  7: { en: 'Reading up and asking', fr: 'Se renseigner' },
  9: { en: 'The program itself', fr: 'Le programme lui-même' },
};

/** Groups items by key. The groups are in the order of their first items. */
function groupBy<T>(items: readonly T[], key: (item: T, index: number) => string): [string, T[]][] {
  const groups = new Map<string, T[]>();
  items.forEach((item, index) => {
    const name = key(item, index);
    const group = groups.get(name);
    if (group) group.push(item);
    else groups.set(name, [item]);
  });
  return [...groups];
}

/** Marks quoted texts as labels of the program. */
const withLabels = (text: string) =>
  text.split(/("[^"]*"|«[^»]*»)/).map((part, i) => (i % 2 ? <q key={i}>{part}</q> : part));

const Line = ({ text }: { text: string }) =>
  inlinePieces(text).map(({ kind, text }, i) =>
    kind === 'strong' ? (
      <strong key={i}>{withLabels(text)}</strong>
    ) : (
      <Fragment key={i}>{withLabels(text)}</Fragment>
    ),
  );

type TextLine = Exclude<MarkdownLine, { kind: 'space' }>;

function SectionText({ markdown }: { markdown: string }) {
  const lines = markdownLines(markdown).filter((line): line is TextLine => line.kind !== 'space');
  let block = 0;
  const blocks = groupBy(lines, ({ kind }, i) => {
    if (kind === 'plain' || kind !== lines[i - 1]?.kind) block++;
    return String(block);
  });
  return blocks.map(([key, [first, ...others]]) => {
    if (!first) return null;
    const items = [first, ...others].map(({ text }, i) => (
      <li key={i}>
        <Line text={text} />
      </li>
    ));
    if (first.kind === 'bullet') return <ul key={key}>{items}</ul>;
    if (first.kind === 'numbered') {
      return (
        <ol key={key} start={Number.parseInt(first.number, 10)}>
          {items}
        </ol>
      );
    }
    return (
      <p key={key}>
        <Line text={first.text} />
      </p>
    );
  });
}

interface Part {
  title: string | undefined;
  pages: [page: string, sections: ManualChunk[]][];
}

const anchorOf = ({ id }: ManualChunk) => id.slice('en:'.length).replace('#', '/');

const Contents = ({ parts }: { parts: readonly Part[] }) =>
  parts.map(({ title, pages }) => (
    <Fragment key={title}>
      <strong>{title}</strong>
      <ul>
        {pages.map(([page, sections]) => (
          <li key={page}>
            <a href={`#${page}`}>{sections[0]?.pageTitle}</a>
            <ul>
              {sections.map((chunk) => (
                <li key={chunk.id}>
                  <a href={`#${anchorOf(chunk)}`}>{chunk.section}</a>
                </li>
              ))}
            </ul>
          </li>
        ))}
      </ul>
    </Fragment>
  ));

const Pages = ({ parts }: { parts: readonly Part[] }) =>
  parts.map(({ title, pages }) => (
    <Fragment key={title}>
      <h2>{title}</h2>
      {pages.map(([page, sections]) => (
        <Fragment key={page}>
          <h3 id={page}>{sections[0]?.pageTitle}</h3>
          {sections.map((chunk) => (
            <section key={chunk.id} id={anchorOf(chunk)}>
              <h4>{chunk.section}</h4>
              <SectionText markdown={chunk.markdown} />
            </section>
          ))}
        </Fragment>
      ))}
    </Fragment>
  ));

/** Renders the whole manual with its table of contents into the template `docs/en.html` or `docs/fr.html`. */
export function writeManual(template: string, language: ContentLanguage): string {
  const chunks = readManual(language === 'fr' ? french : english);
  const parts = groupBy(chunks, ({ page }) => page.split('/')[1]?.charAt(0) ?? '').map(([digit, chunks]) => ({
    title: PARTS[digit]?.[language],
    pages: groupBy(chunks, ({ page }) => page),
  }));
  return template
    .replace('<!-- contents -->', () => renderToStaticMarkup(<Contents parts={parts} />))
    .replace('<!-- pages -->', () => renderToStaticMarkup(<Pages parts={parts} />));
}
