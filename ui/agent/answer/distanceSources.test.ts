import { expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';

stubStorage();
vi.mock('./distanceByWater', () => ({ distanceByWaterNm: async () => 100 }));

test.each([
  ['How far is Cherbourg?', 'The boat → Cherbourg'],
  ['How far is it from Halifax to Bermuda?', 'Halifax → Bermuda'],
  ['How far is it from Newport to Bermuda?', 'Newport (United States) → Bermuda'], // the boat is nearer to that in Wales
  ['How far is it from Portland to Cherbourg?', 'Portland Harbour → Cherbourg'], // not in Maine
  ['How far is Kingston from Toronto?', 'Toronto → Kingston, Ontario'],
  ['How far is it from Brest to Xanadu?', 'The program doesn’t know “Xanadu”'],
  ['How far is it from Brest to Norway?', undefined], // no distance from the boat to Brest
])('"%s" gets the distance "%s"', async (question, section) => {
  const { distanceSources } = await import('./distanceSources');
  const boat = { lat: 46, lng: -6, fixMinutesAgo: 0 };
  const sources = await distanceSources(question, { boat, activeRoute: null, mapCenter: boat }, 'en');
  expect(sources[0]?.section).toBe(section);
});
