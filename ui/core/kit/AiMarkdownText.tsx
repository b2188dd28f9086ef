import { Fragment, type ReactNode } from 'react';
import styles from './markdown.module.css';
import { inlinePieces, type MarkdownLine, markdownLines, verdictSignal } from './markdownLines';

interface InlineOptions {
  /** Colours a bold GO, CAUTION or WAIT; true by default. Set it to false where the program hasn't calculated the verdict itself. */
  highlightsVerdicts?: boolean;
  /** Draws the text that is neither bold nor code. By default it is shown as it is; a view can make links in it. */
  plain?: (text: string) => ReactNode;
}

const unchanged = (text: string): ReactNode => text;

/** Draws a line's text with its bold and code. HTML in it is shown as text. */
function renderBoldSegments(
  text: string,
  { highlightsVerdicts = true, plain = unchanged }: InlineOptions,
): ReactNode {
  return inlinePieces(text).map((piece, i) => {
    if (piece.kind === 'plain') return <Fragment key={i}>{plain(piece.text)}</Fragment>;
    if (piece.kind === 'code') return <code key={i}>{piece.text}</code>;
    const signal = highlightsVerdicts && verdictSignal(piece.text);
    return (
      <strong key={i} style={signal ? { color: `var(--${signal})` } : undefined}>
        {piece.text}
      </strong>
    );
  });
}

const listItem = (mark: string, text: ReactNode) => (
  <>
    <span className={styles.mark}>{mark}</span>
    <span>{text}</span>
  </>
);

function lineContent(line: MarkdownLine, options: InlineOptions): ReactNode {
  if (line.kind === 'space') return null;
  const text = renderBoldSegments(line.text, options);
  if (line.kind === 'bullet') return listItem('•', text);
  return line.kind === 'numbered' ? listItem(line.number, text) : text;
}

interface AiMarkdownTextProps extends InlineOptions {
  text: string;
  className?: string;
}

/** A text in the simple markdown that language models write. Also draws a text that is still being written. */
export function AiMarkdownText({ text, className = '', ...options }: AiMarkdownTextProps) {
  return (
    <div className={`${styles.text} ${className}`}>
      {markdownLines(text).map((line, i) => (
        <div key={i} className={styles[line.kind]}>
          {lineContent(line, options)}
        </div>
      ))}
    </div>
  );
}
