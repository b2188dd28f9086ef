import { expect, test } from 'vitest';
import { inOrderIfShown } from './useCharts';

test('hidden charts keep their place in the order, and those that aren’t on the map yet come on top, photos first', () => {
  const chart = (id: string, format: string) => ({
    id,
    name: id,
    format,
    minZoom: 3,
    maxZoom: 16,
    tileCount: 1,
    importedAt: 0,
    sizeBytes: 1,
  });
  const library = [chart('sea', 'png'), chart('bay', 'jpg'), chart('new', 'png'), chart('new photo', 'jpg')];
  const entries = ['bay', 'sea'].map((id) => ({ id, opacity: 1, visible: id === 'sea' }));
  const ids = (order: typeof entries) => inOrderIfShown(library, order).map(({ id }) => id);
  expect(ids(entries)).toEqual(['new photo', 'new', 'bay', 'sea']);
  expect(ids(entries.toReversed())).toEqual(['new photo', 'new', 'sea', 'bay']);
});
