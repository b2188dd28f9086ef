import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

/** Matches static imports and re-exports, but neither types nor `import()`. */
const STATIC_IMPORT = /^(?:import|export) (?!type )[^;]*?from '(\.[^']+)'/gm;

function importsOf(file: string): string[] {
  const names = [...readFileSync(file, 'utf8').matchAll(STATIC_IMPORT)].map(([, name = '']) => name);
  return names.flatMap((name) => {
    const path = join(dirname(file), name);
    return [`${path}.ts`, `${path}.tsx`].filter((candidate) => existsSync(candidate));
  });
}

// "…Texts.ts" files have texts that only an opened view needs. They would slow down the start.
test('no module that is loaded at the page’s start imports a "…Texts.ts" file', () => {
  const features = readdirSync('ui').map((folder) => `ui/${folder}/feature.tsx`);
  const modules = new Set(['ui/app/start.tsx', ...features.filter((file) => existsSync(file))]);
  const early: string[] = [];
  for (const file of modules) {
    for (const imported of importsOf(file)) {
      modules.add(imported);
      if (imported.endsWith('Texts.ts')) early.push(`${imported}, imported by ${file}`);
    }
  }
  expect(modules.size).toBeGreaterThan(300); // otherwise the imports weren't found
  expect(early).toEqual([]);
});
