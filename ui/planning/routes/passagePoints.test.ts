import { expect, test } from 'vitest';
import { clickedPassagePoint } from './passagePoints';

/**
 * Cape Horn, one of the capes, straits and harbours that can be clicked as waypoints. A click at sea doesn't find one on land, so
 * that it never makes a waypoint ashore.
 */
const cape = { lat: -55.983, lng: -67.267 };
const onlyCapeIsLand = (lat: number) => lat === cape.lat;
const noLand = () => false;

test.each([
  { click: '2.5 NM off at a small scale', northNm: 2.5, zoom: 7, isLand: noLand, name: 'Cape Horn' },
  { click: '2.5 NM off at a larger scale', northNm: 2.5, zoom: 9, isLand: noLand, name: undefined },
  { click: 'right beside the point', northNm: 0.1, zoom: 11, isLand: noLand, name: 'Cape Horn' },
  { click: 'at sea beside a point on land', northNm: 0.1, zoom: 11, isLand: onlyCapeIsLand, name: undefined },
  { click: 'on land near a point on land', northNm: 0.1, zoom: 11, isLand: () => true, name: 'Cape Horn' },
  { click: 'before the land data are loaded', northNm: 0.1, zoom: 11, isLand: null, name: undefined },
  { click: '10 NM off on a chart of the world', northNm: 10, zoom: 2, isLand: noLand, name: undefined },
])('a click near Cape Horn, $click, finds $name', ({ northNm, zoom, isLand, name }) => {
  const clicked = { lat: cape.lat + northNm / 60, lng: cape.lng };
  expect(clickedPassagePoint(clicked, zoom, isLand)?.name).toBe(name);
});

test('a click between two points finds the nearer one', () => {
  expect(clickedPassagePoint({ lat: 35.98, lng: -5.596 }, 7, noLand)?.name).toBe('Strait of Gibraltar');
  expect(clickedPassagePoint({ lat: 35.99, lng: -5.6 }, 7, noLand)?.name).toBe('Punta de Tarifa');
});
