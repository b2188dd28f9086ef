import type { ReactNode } from 'react';
import styles from './markdown.module.css';
import { inlinePieces, type MarkdownLine, markdownLines, verdictSignal } from './markdownLines';

/** One line's text with its bold and code. Nothing in it is read as HTML. */
function renderBoldSegments(text: string): ReactNode {
  return inlinePieces(text).map((piece, i) => {
    if (piece.kind === 'plain') return piece.text;
    if (piece.kind === 'code') return <code key={i}>{piece.text}</code>;
    const signal = verdictSignal(piece.text);
    return (
      <strong key={i} style={signal ? { color: `var(--${signal})` } : undefined}>
        {piece.text}
      </strong>
    );
  });
}

const marked = (mark: string, text: string) => (
  <>
    <span className={styles.mark}>{mark}</span>
    <span>{renderBoldSegments(text)}</span>
  </>
);

function content(line: MarkdownLine): ReactNode {
  if (line.kind === 'space') return null;
  if (line.kind === 'bullet') return marked('•', line.text);
  return line.kind === 'numbered' ? marked(line.number, line.text) : renderBoldSegments(line.text);
}

/** What a language model wrote, also while it is still writing. */
export function AiMarkdownText({ text, className = '' }: { text: string; className?: string }) {
  return (
    <div className={`${styles.text} ${className}`}>
      {markdownLines(text).map((line, i) => (
        <div key={i} className={styles[line.kind]}>
          {content(line)}
        </div>
      ))}
    </div>
  );
}
