/** In the manual only the program's own labels stand in quotes. */
const LABEL = /("[^"]+"|«[^»]+»)/;

/** Where a label stands in its section. */
export interface Beside {
  /** The labels before it. */
  before: readonly string[];
  /** Those that follow in its line. */
  after: readonly string[];
}

interface Piece {
  text: string;
  /** Absent between the labels. */
  label?: { name: string; beside: Beside };
}

const withoutQuotes = (quoted: string) => quoted.slice(1, -1).trim();

const labelsIn = (text: string) =>
  text.split(LABEL).flatMap((part, i) => (i % 2 === 1 ? [withoutQuotes(part)] : []));

/** Parts a piece of a section at its labels. */
export function partAtLabels(piece: string, section: string): Piece[] {
  let end = section.indexOf(piece);
  return piece.split(LABEL).map((text, i) => {
    const start = end;
    end += text.length;
    if (i % 2 === 0) return { text };
    const [line = ''] = section.slice(end).split('\n', 1);
    const beside = { before: labelsIn(section.slice(0, start)), after: labelsIn(line) };
    return { text, label: { name: withoutQuotes(text), beside } };
  });
}
