/** Python's names for values; JSON's own are read as well. */
const WORDS: Readonly<Record<string, unknown>> = {
  True: true,
  False: false,
  None: null,
  true: true,
  false: false,
  null: null,
};
const ESCAPES: Readonly<Record<string, string>> = { n: '\n', r: '\r', t: '\t', b: '\b', f: '\f' };
const NUMBER = /-?(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y;

/**
 * Reads a printed Python list: JSON with single quotes, bare numbers as keys, and `True`, `False` and `None`. The text is
 * never run. Throws where it is something else.
 */
export function parsePythonLiteralData(text: string): unknown {
  let at = 0;

  const fail = (): never => {
    throw new SyntaxError(`Not a literal at ${at}: ${text.slice(at, at + 20)}`);
  };
  const match = (pattern: RegExp) => {
    pattern.lastIndex = at;
    const found = pattern.exec(text)?.[0];
    at += found?.length ?? 0;
    return found;
  };
  const next = () => {
    match(/\s+/y);
    return text[at];
  };
  const take = (character: string) => {
    const isThere = next() === character;
    if (isThere) at++;
    return isThere;
  };

  function string(): string {
    const quote = text[at++];
    let read = '';
    for (;;) {
      read += match(quote === "'" ? /[^'\\]+/y : /[^"\\]+/y) ?? '';
      const character = text[at++];
      if (character === quote) return read;
      if (character !== '\\') return fail();
      const escaped = text[at++] ?? fail();
      const code = escaped === 'u' ? match(/[\da-f]{4}/iy) : escaped === 'x' ? match(/[\da-f]{2}/iy) : null;
      if (code === undefined) return fail();
      read += code === null ? (ESCAPES[escaped] ?? escaped) : String.fromCharCode(Number.parseInt(code, 16));
    }
  }

  function number(): number {
    return Number(match(NUMBER) ?? fail());
  }

  const isQuote = (character: string | undefined) => character === '"' || character === "'";

  function items<T>(end: string, item: () => T): T[] {
    at++;
    const read: T[] = [];
    while (!take(end)) {
      if (read.length > 0 && !take(',')) return fail();
      if (take(end)) break;
      read.push(item());
    }
    return read;
  }

  function member(): [string, unknown] {
    const key = isQuote(next()) ? string() : String(number());
    return take(':') ? [key, value()] : fail();
  }

  function value(): unknown {
    const first = next();
    if (isQuote(first)) return string();
    if (first === '[') return items(']', value);
    if (first === '{') return Object.fromEntries(items('}', member));
    const word = match(/[A-Za-z_]\w*/y);
    if (word === undefined) return number();
    return Object.hasOwn(WORDS, word) ? WORDS[word] : fail();
  }

  const read = value();
  return next() === undefined ? read : fail();
}
