import { Fragment, type ReactNode } from 'react';
import styles from './markdown.module.css';
import { inlinePieces, type MarkdownLine, markdownLines, verdictSignal } from './markdownLines';

interface Drawing {
  /** A bold GO, CAUTION or WAIT has its colour. Not where nothing but the model has judged. */
  hasVerdicts?: boolean;
  /** Draws what is neither bold nor code. */
  plain?: (text: string) => ReactNode;
}

const asItIs = (text: string): ReactNode => text;

/** One line's text with its bold and code. Nothing in it is read as HTML. */
function renderBoldSegments(text: string, { hasVerdicts = true, plain = asItIs }: Drawing): ReactNode {
  return inlinePieces(text).map((piece, i) => {
    if (piece.kind === 'plain') return <Fragment key={i}>{plain(piece.text)}</Fragment>;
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

function content(line: MarkdownLine, drawing: Drawing): ReactNode {
  if (line.kind === 'space') return null;
  const text = renderBoldSegments(line.text, drawing);
  if (line.kind === 'bullet') return marked('•', text);
  return line.kind === 'numbered' ? marked(line.number, text) : text;
}

interface AiMarkdownTextProps extends Drawing {
  text: string;
  className?: string;
}

/** What a language model wrote, also while it is still writing. */
export function AiMarkdownText({ text, className = '', ...drawing }: AiMarkdownTextProps) {
  return (
    <div className={`${styles.text} ${className}`}>
      {markdownLines(text).map((line, i) => (
        <div key={i} className={styles[line.kind]}>
          {content(line, drawing)}
        </div>
      ))}
    </div>
  );
}
