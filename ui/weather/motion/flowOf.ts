import type { LandTest } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import type { WeatherGrid } from '../passage/weatherGrid';
import type { Flow } from './motionField';
import type { MotionLook } from './motionLooks';

/** Converts the direction that wind or waves come from to the one they move to. */
const reverseDirection = (from: number) => from + 180;

/**
 * Returns a function for the movement at a place: null on land, where it is unknown, and where it is too weak to draw.
 */
export function flowOf(
  grid: WeatherGrid,
  { field, minAmount }: Pick<MotionLook, 'field' | 'minAmount'>,
  timeMs: number,
  isLand: LandTest,
) {
  return ({ lat, lng }: LatLng): Flow | null => {
    let flow: Flow | null = null;
    if (field === 'wind') {
      const wind = grid.getWindAt(lat, lng, timeMs);
      flow = wind && { towards: reverseDirection(wind.direction), amount: wind.speed };
    } else {
      const waves = grid.getWavesAt(lat, lng, timeMs);
      if (waves?.direction !== undefined)
        flow = { towards: reverseDirection(waves.direction), amount: waves.height };
    }
    return flow && flow.amount > minAmount && !isLand(lat, lng) ? flow : null;
  };
}
