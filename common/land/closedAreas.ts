import { type Box, type LatLng, unwrapPath } from '../sphere';
import { blockOfShores, noBlocks } from './landBlock';
import { blockAt, LAND, type LandMask, SEA } from './landMask';
import type { Ring } from './landRings';
import { signedSize } from './outlines';
import { sortShores } from './shoresByBlock';

/** The shore of a closed area. It runs counter-clockwise, as those of islands do. */
export function outlineRing(area: readonly LatLng[]): Ring {
  const corners = unwrapPath([...area, ...area.slice(0, 1)]);
  if (signedSize(area) < 0) corners.reverse();
  return Float32Array.from(corners.flatMap(({ lat, lng }) => [lng, lat]));
}

/** Adds areas that are closed to yachts, by their outlines. Only the blocks that an outline runs through are made anew. */
export function withClosedAreas(mask: LandMask, outlines: readonly Ring[]): LandMask {
  const areas = sortShores(outlines);
  const shores = [...mask.shores, areas];
  return {
    ...mask,
    shores,
    blocks: noBlocks(),
    makeBlock: (index) => (areas.hasShore(index) ? blockOfShores(shores, index) : blockAt(mask, index)),
  };
}

/** The part of a mask in a box. Beyond it only the open sea stays open: all blocks with a shore are land. */
export function partOf(mask: LandMask, { south, north, west, east }: Box): LandMask {
  const isInBox = (index: number) => {
    const [lat, lng] = [Math.floor(index / 360) - 90, (index % 360) - 180];
    return (
      lat >= Math.floor(south) &&
      lat < north &&
      (lng - Math.floor(west) + 720) % 360 < east - Math.floor(west)
    );
  };
  return {
    ...mask,
    blocks: noBlocks(),
    makeBlock(index) {
      const block = blockAt(mask, index);
      return block === SEA || isInBox(index) ? block : LAND;
    },
  };
}
