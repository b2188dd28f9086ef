// Runs the benchmarks in tools/bench and prints each figure with its limit: npm run bench [-- part of a name]
// Benchmarks of the page need `npm run build` first.
import { basename } from 'node:path';

/** A measured value, with the limit that it has to keep. */
export interface Figure {
  label: string;
  measured: number;
  unit: string;
  atMost?: number;
  atLeast?: number;
}

/**
 * Type of the functions that the files in tools/bench export. A benchmark that can't run on this computer throws an error that
 * says what is missing.
 */
export type Benchmark = () => Figure[] | Promise<Figure[]>;

const files = import.meta.glob<Record<string, Benchmark>>('./bench/*.ts');
const wanted = process.argv[2] ?? '';

const figure = (value: number) => String(Number(value.toPrecision(3)));

const rows: Record<string, string>[] = [];
for (const [file, load] of Object.entries(files)) {
  for (const [name, run] of Object.entries(await load())) {
    const benchmark = `${basename(file, '.ts')}: ${name}`;
    if (!benchmark.includes(wanted)) continue;
    try {
      for (const { label, measured, unit, atMost, atLeast } of await run()) {
        const isGood =
          measured <= (atMost ?? Number.POSITIVE_INFINITY) &&
          measured >= (atLeast ?? Number.NEGATIVE_INFINITY);
        rows.push({
          benchmark,
          label,
          measured: figure(measured),
          ...(atMost !== undefined && { 'at most': figure(atMost) }),
          ...(atLeast !== undefined && { 'at least': figure(atLeast) }),
          unit,
          verdict: isGood ? 'good' : 'MISSED',
        });
      }
    } catch (error) {
      rows.push({ benchmark, verdict: `left out: ${String(error).split('\n')[0]}` });
    }
  }
}
console.table(rows);
