import { expect, test } from 'vitest';
import { type GridRing, openLand, packLand, UNITS_PER_DEG } from './packedLand';

const ring = (...degrees: number[]): GridRing => degrees.map((value) => Math.round(value * UNITS_PER_DEG));

test('packed shores come back whole, and each block has those that touch it', () => {
  const islet = ring(-5.4, 50.2, -5.3, 50.2, -5.3, 50.3);
  const island = ring(-3.5, 50.5, -0.5, 50.5, -0.5, 52.5, -3.5, 52.5);
  const lake = ring(-2.8, 51.2, -2.8, 51.8, -2.2, 51.8, -2.2, 51.2);
  const atDateLine = ring(179.5, 10.5, 180, 10.5, 180, 10.6);
  const shores = [islet, island, lake, atDateLine];
  const land = openLand(packLand(shores));

  const closed = shores.map((shore) =>
    [...shore, ...shore.slice(0, 2)].map((units) => Math.fround(units / UNITS_PER_DEG)),
  );
  expect(land.rings().map((shore) => [...shore])).toEqual(expect.arrayContaining(closed));
  expect(land.rings()).toHaveLength(4);
  expect([...land.lakes]).toEqual([10, ...(closed[2] as number[])]);

  const blockAt = (lat: number, lng: number) => {
    const block = (lat + 90) * 360 + lng + 180;
    let segments = 0;
    land.eachSegment(block, () => segments++);
    return { segments, isLand: land.depths[block] === 1, hasShore: land.hasShore(block) };
  };
  expect(blockAt(50, -6)).toEqual({ segments: 3, isLand: false, hasShore: true });
  expect(blockAt(50, -4)).toEqual({ segments: 2, isLand: false, hasShore: true }); // the island's corner
  expect(blockAt(50, -3)).toEqual({ segments: 1, isLand: false, hasShore: true }); // no corner, only a shore across it
  expect(blockAt(51, -3)).toEqual({ segments: 4, isLand: true, hasShore: true }); // the lake
  expect(blockAt(51, -2)).toEqual({ segments: 0, isLand: true, hasShore: false });
  expect(blockAt(10, 179)).toEqual({ segments: 3, isLand: false, hasShore: true });
});
