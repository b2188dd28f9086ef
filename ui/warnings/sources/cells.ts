/** A table's cell, or a block of text as it was typed. */
export interface Cell {
  /** The tag's attributes. */
  about: string;
  text: string;
}

const NAMED: Record<string, string> = {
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
    if (name) return NAMED[name.toLowerCase()] ?? entity;
    return code <= 0x10ffff ? String.fromCodePoint(code) : entity;
  });

const plain = (markup: string) =>
  decoded(markup.replace(/<br\b[^>]*>/gi, '\n').replace(/<[^>]*>/g, ''))
    .replace(/[^\S\n]+/g, ' ')
    .replace(/ ?\n ?/g, '\n')
    .trim();

/** What a web page's tables say, in the page's order. Empty cells are left out. */
export function cellsOf(page: string): Cell[] {
  const tables = page.replace(/<(script|style)\b[\s\S]*?<\/\1\s*>/gi, '');
  const [, ...pieces] = tables.split(/<(\/?(?:table|tr|t[dh]|pre)\b[^>]*)>/i);
  return pieces.flatMap((tag, i) => {
    if (i % 2 || !/^(?:t[dh]|pre)\b/i.test(tag)) return [];
    const text = plain(pieces[i + 1] ?? '');
    return text ? [{ about: tag, text }] : [];
  });
}
