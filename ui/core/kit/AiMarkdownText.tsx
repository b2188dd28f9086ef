import type { ReactNode } from 'react';
import styles from './markdown.module.css';
import { inlinePieces, type MarkdownLine, markdownLines, verdictSignal } from './markdownLines';

/** One line's text with its bold and code. Nothing in it is read as HTML. */
function renderBoldSegments(text: string, hasVerdicts: boolean): ReactNode {
  return inlinePieces(text).map((piece, i) => {
    if (piece.kind === 'plain') return piece.text;
    if (piece.kind === 'code') return <code key={i}>{piece.text}</code>;
    const signal = hasVerdicts && verdictSignal(piece.text);
    return (
      <strong key={i} style={signal ? { color: `var(--${signal})` } : undefined}>
        {piece.text}
      </strong>
    );
  });
}

const marked = (mark: string, text: ReactNode) => (
  <>
    <span className={styles.mark}>{mark}</span>
    <span>{text}</span>
  </>
);

function content(line: MarkdownLine, hasVerdicts: boolean): ReactNode {
  if (line.kind === 'space') return null;
  const text = renderBoldSegments(line.text, hasVerdicts);
  if (line.kind === 'bullet') return marked('•', text);
  return line.kind === 'numbered' ? marked(line.number, text) : text;
}

interface AiMarkdownTextProps {
  text: string;
  className?: string;
  /** A bold GO, CAUTION or WAIT has its colour. Not where nothing but the model has judged. */
  hasVerdicts?: boolean;
}

/** What a language model wrote, also while it is still writing. */
export function AiMarkdownText({ text, className = '', hasVerdicts = true }: AiMarkdownTextProps) {
  return (
    <div className={`${styles.text} ${className}`}>
      {markdownLines(text).map((line, i) => (
        <div key={i} className={styles[line.kind]}>
          {content(line, hasVerdicts)}
        </div>
      ))}
    </div>
  );
}
