/*
 * Lists the labels in each entry of the English manual with the parameter of the first action that
 * `actionsFor` finds for them. The list goes to a text file, followed by the labels without an
 * action, the most frequent first.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { findFeatures } from '../foundFeatures';
import { partAtLabels } from './labels';

// The stubs come first, because the feature modules run their top-level code while `findFeatures`
// loads them.
beforeAll(async () => {
  const target = { addEventListener() {}, removeEventListener() {}, style: {}, screen: {} };
  vi.stubGlobal('navigator', { language: 'en', userAgent: '', platform: '' });
  vi.stubGlobal('document', { ...target, documentElement: target, createElement: () => target });
  vi.stubGlobal('window', target);
  await findFeatures();
});
test('x', async () => {
  const { actionsFor } = await import('./whatIsThere');
  const { loadManual } = await import('../manual/manual');
  const count = new Map<string, number>();
  const out: string[] = [];
  for (const c of await loadManual('en')) {
    const labels = partAtLabels(c.markdown, c.markdown).flatMap(({ label }) => label ?? []);
    out.push(
      c.id +
        ' :: ' +
        labels
          .map(({ name: l, beside }) => {
            const a = actionsFor(l, beside);
            // Each occurrence is judged by its own neighbours, so a label can be counted here and
            // still lead somewhere in another place.
            if (!a.length) count.set(l, (count.get(l) ?? 0) + 1);
            return a.length ? `${l}→${a[0]?.param}` : l;
          })
          .join(' | '),
    );
  }
  const { writeFileSync } = await import('node:fs');
  writeFileSync(
    '/tmp/tm/labels.txt',
    out.join('\n') +
      '\n\n' +
      [...count]
        .sort((a, b) => b[1] - a[1])
        .map(([l, n]) => `${n} ${l}`)
        .join('\n'),
  );
  expect(1).toBe(1);
});
