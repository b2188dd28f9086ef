/*
 * Checks that undo puts a deleted zone back in its old position, both in the store and in storage.
 */
import { expect, test } from 'vitest';
import { undoLast } from '../../core/kit/undo';
import { stubStorage } from '../../core/store/storageForTests';
import { storedBarriers } from './barriers';
import { useBarriers } from './useBarriers';

test('undoing a deletion restores the zone at its place in the list', () => {
  stubStorage();
  const { startDrawing, addCorner, finishDrawing, deleteBarrier } = useBarriers.getState();
  for (const lat of [47, 48, 49]) {
    startDrawing();
    // For 47 the corners are (48, -6), (47, -5) and (48, -4): all different, so `addCorner`
    // ignores none.
    for (const lng of [-6, -5, -4]) addCorner({ lat: lat + (lng + 5) ** 2, lng }); // a triangle
    finishDrawing();
  }
  const before = useBarriers.getState().barriers;
  deleteBarrier(1);
  expect(storedBarriers.read()).toHaveLength(2);
  undoLast();
  expect(useBarriers.getState().barriers).toEqual(before);
  expect(storedBarriers.read()).toEqual(before);
});
