import { expect, test } from 'vitest';
import type { HarbourNearWay } from '../harbours/nearWay/harboursNearWay';
import { biscayPassage, CORUNNA, USHANT } from '../routing/passage/biscayForTests';
import { simulatePassage } from '../routing/passage/simulatePassage';
import { refugesAhead } from './refugesAhead';

test('half way across Biscay the harbours of Brittany are no refuges any more, those of Spain are', () => {
  const harbour = (name: string, from: typeof USHANT) => ({ name, from, legIndex: 0 }) as HarbourNearWay;
  const harbours = [harbour('Camaret', USHANT), harbour('A Coruña', CORUNNA)];
  const namesFrom = (start: typeof USHANT, isUnderWay: boolean) =>
    refugesAhead(
      harbours,
      simulatePassage(biscayPassage(null, { legs: [[start, CORUNNA]], isUnderWay })),
    ).map(({ name }) => name);
  expect(namesFrom({ lat: 46, lng: -7 }, true)).toEqual(['A Coruña']);
  expect(namesFrom({ lat: 48, lng: -5.7 }, true)).toEqual(['Camaret', 'A Coruña']); // 18 miles behind her
  expect(namesFrom(USHANT, false)).toEqual(['Camaret', 'A Coruña']);
});
