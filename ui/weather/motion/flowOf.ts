import { isLand } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import type { WeatherGrid } from '../passage/weatherGrid';
import type { Flow } from './motionField';
import type { MotionLook } from './motionLooks';

/** Wind and waves are told by where they come from. */
const onwards = (from: number) => from + 180;

/** What moves over the sea at a moment; the land must be loaded. */
export function flowOf(grid: WeatherGrid, { of, least }: Pick<MotionLook, 'of' | 'least'>, timeMs: number) {
  return ({ lat, lng }: LatLng): Flow | null => {
    let flow: Flow | null = null;
    if (of === 'wind') {
      const wind = grid.getWindAt(lat, lng, timeMs);
      flow = wind && { towards: onwards(wind.direction), amount: wind.speed };
    } else {
      const waves = grid.getWavesAt(lat, lng, timeMs);
      if (waves?.direction !== undefined) flow = { towards: onwards(waves.direction), amount: waves.height };
    }
    return flow && flow.amount > least && !isLand(lat, lng) ? flow : null;
  };
}
