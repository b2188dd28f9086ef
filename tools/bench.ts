// Times what must be fast, each beside the most it may take: npm run bench [part of a name]
import { basename } from 'node:path';

export interface Figure {
  what: string;
  measured: number;
  atMost: number;
  unit: string;
}

/** What the files in tools/bench export. One that can't run here throws, and says what is missing. */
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
      for (const { what, measured, atMost, unit } of await run())
        rows.push({
          benchmark,
          what,
          measured: figure(measured),
          'at most': figure(atMost),
          unit,
          verdict: measured <= atMost ? 'good' : 'MISSED',
        });
    } catch (error) {
      rows.push({ benchmark, verdict: `left out: ${String(error).split('\n')[0]}` });
    }
  }
}
console.table(rows);
