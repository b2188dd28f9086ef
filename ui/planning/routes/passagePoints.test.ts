import { expect, test } from 'vitest';
import { pressedPassagePoint } from './passagePoints';

const cape = { lat: -55.983, lng: -67.267 };
const atTheCape = (lat: number) => lat === cape.lat;
const nowhere = () => false;

test.each([
  { press: '2.5 NM off on a small chart', north: 2.5, zoom: 7, isLand: nowhere, name: 'Cape Horn' },
  { press: '2.5 NM off on a larger one', north: 2.5, zoom: 9, isLand: nowhere, name: undefined },
  { press: 'upon it', north: 0.1, zoom: 11, isLand: nowhere, name: 'Cape Horn' },
  { press: 'off a cape ashore', north: 0.1, zoom: 11, isLand: atTheCape, name: undefined },
  { press: 'ashore too', north: 0.1, zoom: 11, isLand: () => true, name: 'Cape Horn' },
  { press: 'before the land is there', north: 0.1, zoom: 11, isLand: null, name: undefined },
  { press: '10 NM off on a chart of the world', north: 10, zoom: 2, isLand: nowhere, name: undefined },
])('a press $press', ({ north, zoom, isLand, name }) => {
  const at = { lat: cape.lat + north / 60, lng: cape.lng };
  expect(pressedPassagePoint(at, zoom, isLand)?.name).toBe(name);
});

test('between two named points the nearer one counts', () => {
  expect(pressedPassagePoint({ lat: 35.98, lng: -5.596 }, 7, nowhere)?.name).toBe('Strait of Gibraltar');
  expect(pressedPassagePoint({ lat: 35.99, lng: -5.6 }, 7, nowhere)?.name).toBe('Punta de Tarifa');
});
