export type MarkdownLine =
  | { kind: 'space' }
  | { kind: 'small' | 'section' | 'title' | 'bullet' | 'plain'; text: string }
  | { kind: 'numbered'; number: string; text: string };

export type Inline = { kind: 'plain' | 'strong' | 'code'; text: string };

const HEADINGS = { '### ': 'small', '## ': 'section', '# ': 'title' } as const;

function readLine(line: string): MarkdownLine {
  if (line === '') return { kind: 'space' };
  for (const [mark, kind] of Object.entries(HEADINGS)) {
    if (line.startsWith(mark)) return { kind, text: line.slice(mark.length) };
  }
  if (/^[-*•]\s/.test(line)) return { kind: 'bullet', text: line.slice(2) };
  const [, number, text] = /^(\d+\.)\s(.*)$/s.exec(line) ?? [];
  return number === undefined || text === undefined
    ? { kind: 'plain', text: line }
    : { kind: 'numbered', number, text };
}

/**
 * Parses the simple markdown that language models write, line by line, so that a text can be shown while it is still being
 * written.
 */
export function markdownLines(text: string): MarkdownLine[] {
  // Some models write "é" as the escape "\u00e9".
  return text
    .replace(/\\u([0-9a-f]{4})/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)))
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => !line.startsWith('```'))
    .map(readLine);
}

/** Splits a text at the matches of a pattern. The text after the last match is parsed by `readRest`. */
function splitAt(
  text: string,
  pattern: RegExp,
  kind: 'strong' | 'code',
  readRest: (rest: string) => Inline[],
) {
  const pieces: Inline[] = [];
  let end = 0;
  for (const { 0: whole, 1: inner = '', index } of text.matchAll(pattern)) {
    if (index > end) pieces.push({ kind: 'plain', text: text.slice(end, index) });
    pieces.push({ kind, text: inner });
    end = index + whole.length;
  }
  return pieces.concat(readRest(text.slice(end)));
}

/** The bold, code and plain pieces of a line. Code is only recognised after the last bold piece. */
export const inlinePieces = (text: string): Inline[] =>
  splitAt(text, /\*\*(.+?)\*\*/gs, 'strong', (rest) =>
    splitAt(rest, /`(.+?)`/gs, 'code', (plain) => (plain ? [{ kind: 'plain', text: plain }] : [])),
  );

const VERDICTS: Record<string, 'good' | 'danger' | 'warn'> = {
  GO: 'good',
  WAIT: 'danger',
  ATTENTE: 'danger',
  CAUTION: 'warn',
  PRUDENCE: 'warn',
};

/** The signal colour of a verdict such as "GO" or "wait"; null for any other word. */
export const verdictSignal = (text: string) => VERDICTS[text.toUpperCase()] ?? null;
