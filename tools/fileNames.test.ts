import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';

test('no two modules of a folder differ only in letter case or extension: an import could find either', () => {
  const modules = ['common', 'host', 'offline', 'ui', 'tools'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.(tsx?|mjs)$/.test(file))
      .map((file) => `${folder}/${file}`.replace(/\.\w+$/, '')),
  );
  const names = new Set<string>();
  const doubled = modules.filter((name) => names.size === names.add(name.toLowerCase()).size);
  expect(doubled).toEqual([]);
});
