/** A table cell or `<pre>` block of a web page. */
export interface Cell {
  /** The opening tag with its attributes, without the angle brackets. */
  tag: string;
  text: string;
}

const ENTITIES: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
  deg: '°',
};

const decoded = (text: string) =>
  text.replace(/&(?:#x([\da-f]{1,6})|#(\d{1,7})|(\w{2,8}));/gi, (entity, hex, decimal, name) => {
    const code = hex ? Number.parseInt(hex, 16) : Number(decimal);
    if (name) return ENTITIES[name.toLowerCase()] ?? entity;
    return code <= 0x10ffff ? String.fromCodePoint(code) : entity;
  });

const plainText = (markup: string) =>
  decoded(markup.replace(/<br\b[^<>]*>/gi, '\n').replace(/<[^<>]*>/g, ''))
    .replace(/[^\S\n]+/g, ' ')
    .replace(/ ?\n ?/g, '\n')
    .trim();

/** Returns the table cells and `<pre>` blocks of a web page, without the empty ones. */
export function cellsOf(page: string): Cell[] {
  // A script without an end reaches to the end of the page, as in a browser. A search for each one's end would be quadratic.
  const markup = page.replace(/<(script|style)\b[\s\S]*?(?:<\/\1\s*>|$)/gi, '');
  // The pieces are alternately a tag and the text after it.
  const [, ...pieces] = markup.split(/<(\/?(?:table|tr|t[dh]|pre)\b[^<>]*)>/i);
  return pieces.flatMap((tag, i) => {
    if (i % 2 || !/^(?:t[dh]|pre)\b/i.test(tag)) return [];
    const text = plainText(pieces[i + 1] ?? '');
    return text ? [{ tag, text }] : [];
  });
}
