/**
 * JSON for records with typed arrays, which JSON lacks: `{ "Float32Array": "12.5,NaN,3" }`. Compressed, a forecast takes a tenth of
 * its size.
 */
const ARRAYS = { Float32Array, Float64Array };
const NAMES = ['Float32Array', 'Float64Array'] as const;

/** The shortest number with the same 32-bit value. Most values of a forecast have one or two decimals. */
function shortest(value: number): number {
  const rounded = Math.round(value * 100) / 100;
  return Math.fround(rounded) === value ? rounded : Number(value.toPrecision(9));
}

function pack(_key: string, value: unknown): unknown {
  if (value instanceof Float32Array) return { Float32Array: Array.from(value, shortest).join() };
  if (value instanceof Float64Array) return { Float64Array: value.join() };
  return value;
}

function unpack(_key: string, value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  const name = NAMES.find((arrayName) => arrayName in value);
  const text = name && (value as Record<string, unknown>)[name];
  if (!name || typeof text !== 'string') return value;
  return new ARRAYS[name](text ? text.split(',').map(Number) : []);
}

export const recordText = (record: unknown): string => JSON.stringify(record, pack);
export const parseRecord = (text: string): unknown => JSON.parse(text, unpack);

const through = (content: Blob, transform: CompressionStream | DecompressionStream) =>
  new Response(content.stream().pipeThrough(transform));

/** Compresses texts, joined to one. */
export const compress = (...texts: string[]): Promise<Blob> =>
  through(new Blob(texts), new CompressionStream('gzip')).blob();
/** Rejects if the content is damaged. */
export const decompress = (content: Blob): Promise<string> =>
  through(content, new DecompressionStream('gzip')).text();
