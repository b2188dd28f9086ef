/** A label of the program. The manual puts nothing else in quotes. */
const LABEL = /("[^"]+"|«[^»]+»)/;

/** The other labels around a label in its section. They tell which of several things with the same name is meant. */
export interface LabelContext {
  /** All labels before it in the section. */
  before: readonly string[];
  /** The labels after it in the same line. */
  after: readonly string[];
}

interface Piece {
  text: string;
  /** Only for pieces that are a label. */
  label?: { name: string; context: LabelContext };
}

const withoutQuotes = (quoted: string) => quoted.slice(1, -1).trim();

const labelsIn = (text: string) =>
  text.split(LABEL).flatMap((part, i) => (i % 2 === 1 ? [withoutQuotes(part)] : []));

/** Splits a part of a section into labels and the text between them. */
export function splitAtLabels(part: string, section: string): Piece[] {
  let end = section.indexOf(part);
  return part.split(LABEL).map((text, i) => {
    const start = end;
    end += text.length;
    if (i % 2 === 0) return { text };
    const [line = ''] = section.slice(end).split('\n', 1);
    const context = { before: labelsIn(section.slice(0, start)), after: labelsIn(line) };
    return { text, label: { name: withoutQuotes(text), context } };
  });
}
