/** The keywords of Python and JSON, with their values. */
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
 * Parses a Python literal of lists, dicts, strings and numbers. It is like JSON with single quotes, numbers as keys,
 * and `True`, `False` and `None`. A boat catalogue can have this form. Nothing is evaluated. Throws a `SyntaxError` for any
 * other text.
 */
export function parsePythonLiteralData(text: string): unknown {
  let position = 0;

  const fail = (): never => {
    throw new SyntaxError(`Not a literal at ${position}: ${text.slice(position, position + 20)}`);
  };
  const match = (pattern: RegExp) => {
    pattern.lastIndex = position;
    const token = pattern.exec(text)?.[0];
    position += token?.length ?? 0;
    return token;
  };
  /** Skips blanks. Returns the next character without consuming it. */
  const next = () => {
    match(/\s+/y);
    return text[position];
  };
  /** Consumes the next character if it is this one. */
  const accept = (character: string) => {
    const isNext = next() === character;
    if (isNext) position++;
    return isNext;
  };

  function string(): string {
    const quote = text[position++];
    let content = '';
    for (;;) {
      content += match(quote === "'" ? /[^'\\]+/y : /[^"\\]+/y) ?? '';
      const character = text[position++];
      if (character === quote) return content;
      if (character !== '\\') return fail();
      const escaped = text[position++] ?? fail();
      const code = escaped === 'u' ? match(/[\da-f]{4}/iy) : escaped === 'x' ? match(/[\da-f]{2}/iy) : null;
      if (code === undefined) return fail();
      content +=
        code === null ? (ESCAPES[escaped] ?? escaped) : String.fromCharCode(Number.parseInt(code, 16));
    }
  }

  function number(): number {
    return Number(match(NUMBER) ?? fail());
  }

  const isQuote = (character: string | undefined) => character === '"' || character === "'";

  function items<T>(end: string, item: () => T): T[] {
    position++;
    const list: T[] = [];
    while (!accept(end)) {
      if (list.length > 0 && !accept(',')) return fail();
      if (accept(end)) break;
      list.push(item());
    }
    return list;
  }

  function member(): [string, unknown] {
    const key = isQuote(next()) ? string() : String(number());
    return accept(':') ? [key, value()] : fail();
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

  const result = value();
  return next() === undefined ? result : fail();
}
