import { create } from 'zustand';
import { isLand } from '../../../common/land/landTest';
import { type Box, boxContains, foldLongitude, type LatLng } from '../../../common/sphere';
import { gatherEnvironments } from './fishingEnvironment';
import { FISHING_SPECIES, type FishingEnvironment } from './fishingModel';

/** A cell of the scanned zone, with its conditions. */
export interface FishingCell {
  box: Box;
  centre: LatLng;
  environment: FishingEnvironment;
}

interface FishingStore {
  /** Ids of the species to score; empty means all. */
  filter: readonly string[];
  zone: Box | null;
  isDrawing: boolean;
  cells: readonly FishingCell[];
  /** Number of cells of the zone at sea; null before the scan. */
  total: number | null;
}

/** What the fishing layer and its panel share. */
export const useFishing = create<FishingStore>()(() => ({
  filter: FISHING_SPECIES.map(({ id }) => id),
  zone: null,
  isDrawing: false,
  cells: [],
  total: null,
}));

export const toggleSpecies = (id: string) =>
  useFishing.setState(({ filter }) => ({
    filter: filter.includes(id) ? filter.filter((selected) => selected !== id) : [...filter, id],
  }));

export const setZone = (zone: Box | null) => useFishing.setState({ zone, cells: [], total: null });
export const endDrawing = () => useFishing.setState({ isDrawing: false });

const CELLS_PER_SIDE = 6;

/** Divides a zone into cells, row by row from the south. */
export function fishingGridCells({ south, north, west, east }: Box): Pick<FishingCell, 'box' | 'centre'>[] {
  const latStep = (north - south) / CELLS_PER_SIDE;
  const lngStep = (east - west) / CELLS_PER_SIDE;
  return Array.from({ length: CELLS_PER_SIDE * CELLS_PER_SIDE }, (_, i) => {
    const cellSouth = south + Math.floor(i / CELLS_PER_SIDE) * latStep;
    const cellWest = west + (i % CELLS_PER_SIDE) * lngStep;
    return {
      box: { south: cellSouth, west: cellWest, north: cellSouth + latStep, east: cellWest + lngStep },
      centre: { lat: cellSouth + latStep / 2, lng: cellWest + lngStep / 2 },
    };
  });
}

/** Gathers the conditions in all cells at sea. The cells appear in the store one by one. */
export async function scanFishingGrid(zone: Box, signal: AbortSignal): Promise<void> {
  const grid = fishingGridCells(zone).filter(({ centre }) => !isLand(centre.lat, foldLongitude(centre.lng)));
  useFishing.setState({ cells: [], total: grid.length });
  const places = grid.map(({ centre }) => centre);
  await gatherEnvironments(places, signal, (environment, i) => {
    const cell = grid[i];
    if (cell) useFishing.setState(({ cells }) => ({ cells: [...cells, { ...cell, environment }] }));
  });
}

/** The scanned cell at a place; null if there is none. */
export const cellAt = ({ lat, lng }: LatLng) =>
  useFishing.getState().cells.find(({ box }) => boxContains(box, lat, lng)) ?? null;
