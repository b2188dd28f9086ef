import { create } from 'zustand';
import { isLand } from '../../../common/land/landTest';
import { type Box, boxContains, foldLongitude, type LatLng } from '../../../common/sphere';
import { gatherEnvironments } from './fishingEnvironment';
import { FISHING_SPECIES, type FishingEnvironment } from './fishingModel';

/** A part of the scanned zone. */
export interface FishingCell {
  box: Box;
  centre: LatLng;
  environment: FishingEnvironment;
}

interface FishingStore {
  /** The ids of the species that count. */
  filter: readonly string[];
  zone: Box | null;
  isDrawing: boolean;
  cells: readonly FishingCell[];
  /** How many cells of the zone lie at sea; null before the scan. */
  total: number | null;
}

export const useFishing = create<FishingStore>()(() => ({
  filter: FISHING_SPECIES.map(({ id }) => id),
  zone: null,
  isDrawing: false,
  cells: [],
  total: null,
}));

export const toggleSpecies = (id: string) =>
  useFishing.setState(({ filter }) => ({
    filter: filter.includes(id) ? filter.filter((other) => other !== id) : [...filter, id],
  }));

export const setZone = (zone: Box | null) => useFishing.setState({ zone, cells: [], total: null });
export const endDrawing = () => useFishing.setState({ isDrawing: false });

const SIDE = 6;

/** Row by row from the south. */
export function fishingGridCells({ south, north, west, east }: Box): Pick<FishingCell, 'box' | 'centre'>[] {
  const [high, wide] = [(north - south) / SIDE, (east - west) / SIDE];
  return Array.from({ length: SIDE * SIDE }, (_, i) => {
    const [row, column] = [Math.floor(i / SIDE), i % SIDE];
    const box = { south: south + row * high, west: west + column * wide };
    return {
      box: { ...box, north: box.south + high, east: box.west + wide },
      centre: { lat: box.south + high / 2, lng: box.west + wide / 2 },
    };
  });
}

/** Looks at the parts of the zone that lie at sea, for as long as it stays. */
export async function scanFishingGrid(zone: Box, signal: AbortSignal): Promise<void> {
  const grid = fishingGridCells(zone).filter(({ centre }) => !isLand(centre.lat, foldLongitude(centre.lng)));
  useFishing.setState({ cells: [], total: grid.length });
  const places = grid.map(({ centre }) => centre);
  await gatherEnvironments(places, signal, (environment, i) => {
    const cell = grid[i];
    if (cell) useFishing.setState(({ cells }) => ({ cells: [...cells, { ...cell, environment }] }));
  });
}

export const cellAt = ({ lat, lng }: LatLng) =>
  useFishing.getState().cells.find(({ box }) => boxContains(box, lat, lng)) ?? null;
