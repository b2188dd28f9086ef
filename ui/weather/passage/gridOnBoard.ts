import type { LatLng } from '../../../common/sphere';
import type { LoadedWeather } from '../at/weatherAt';
import { filesOnBoard } from '../at/witnesses';
import { areaAround, type SeaRoom, withinModels } from './lattice';
import { fileInArea, partOfFiles, toldTogether } from './partOfFiles';
import {
  type WeatherGrid,
  type WeatherGridSummary,
  weatherGridFromSummary,
  weatherGridTransferSummary,
} from './weatherGrid';

/** Adds the weather of a part of a grid's area to it. */
function withPart(grid: WeatherGridSummary, part: WeatherGridSummary): WeatherGridSummary {
  const { startMs = 0, endMs = 0 } = grid.timeRange ?? {};
  return {
    ...grid,
    part,
    timeRange: {
      startMs: Math.min(startMs, part.timeRange?.startMs ?? startMs),
      endMs: Math.max(endMs, part.timeRange?.endMs ?? endMs),
    },
    seaEndMs: Math.max(grid.seaEndMs ?? endMs, part.seaEndMs ?? 0),
  };
}

const sizeOf = ({ rows, columns, latStep, lngStep }: WeatherGrid) => rows * latStep * columns * lngStep;

/**
 * The weather around some ways for the route search, as all views tell it: the `forecast` of the service that covers them and, where the
 * sailor's files speak, what `weatherAt` says of all that is on board. Null if neither tells the wind.
 */
export async function gridOnBoard(
  onHand: LoadedWeather,
  path: readonly LatLng[],
  departureMs: number,
  forecast: WeatherGrid | null,
  room: SeaRoom,
): Promise<WeatherGrid | null> {
  // The search may use all of the forecast's area, which can be wider than that of the ways.
  const area = forecast?.bounds ?? withinModels(areaAround(path, room));
  const parts: WeatherGrid[] = [];
  const files = filesOnBoard(onHand).flatMap((file) => fileInArea(file, area) ?? []);
  for (const group of toldTogether(files)) {
    const hasForecast = forecast !== null;
    const part = await partOfFiles(group, onHand, { departureMs, hasForecast, told: parts });
    if (part) parts.push(part);
  }
  parts.sort((a, b) => sizeOf(a) - sizeOf(b)); // the smallest is the finest, and counts first
  const inner = parts
    .map(weatherGridTransferSummary)
    .reduce<WeatherGridSummary | null>((finer, part) => (finer ? withPart(part, finer) : part), null);
  if (!inner) return forecast;
  return weatherGridFromSummary(forecast ? withPart(weatherGridTransferSummary(forecast), inner) : inner);
}
