import { mayBeInshore } from '../../../common/land/territorialWaters';
import type { LatLng } from '../../../common/sphere';
import { onChangeOf } from '../../core/kit/reportFaults';
import { type Boat, type BoatPosition, finePosition, useBoat } from '../../core/session/useBoat';
import { type Reckoned, savedReckoning, useReckoning } from '../../core/session/useReckoning';
import { byNewClock, whenClockIsSet } from '../../core/session/whenClockIsSet';
import { resolveCurrentAt } from '../../ocean/currents/currentSources';
import { isLogFouled } from '../../onboard/signalk/isLogFouled';
import { trueWind } from '../../onboard/signalk/trueWind';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import { loadedWeatherForWarnings } from '../../weather/at/weatherAt';
import { type Drift, driftBy, type Steered, updateReckoning } from './deadReckoning';

/**
 * The boat's heading and speed; null while one of them is unknown. With a fix (`reckoned` is null) the speed is over ground.
 * Without one it is through the water, if that is measured, and the current at the reckoned position is added. A log that shows next to
 * nothing after she was under way is fouled, and doesn't count.
 */
export function steeredNow(
  { heading, course, speed, speedThroughWater }: Boat,
  reckoned: Reckoned | null,
  now: number,
): Steered | null {
  const steeredHeading = heading ?? course;
  const isByLog =
    reckoned !== null && speedThroughWater !== null && !isLogFouled(speedThroughWater, reckoned.speedKn);
  const speedKn = isByLog ? speedThroughWater : speed;
  if (steeredHeading === null || speedKn === null) return null;
  return {
    heading: steeredHeading,
    speedKn,
    wind: trueWind(useInstruments.getState().data, now),
    current: isByLog ? driftAt(reckoned, now) : null,
  };
}

function driftAt(place: LatLng, now: number): Drift {
  const current = resolveCurrentAt(loadedWeatherForWarnings(getLoadedWeather(), now), place, now);
  return driftBy(current, current === null && mayBeInshore(place));
}

function update() {
  const now = Date.now();
  const boat = useBoat.getState();
  const fix = finePosition(boat, now);
  // When the program starts without a fix, the dead reckoning begins at the last position that the boat's Signal K server has
  // stored.
  const storedFix = boat.position?.source === 'instruments' ? boat.position : null;
  const before = useReckoning.getState().reckoned ?? updateReckoning(null, storedFix, null, now);
  const steered = steeredNow(boat, fix ? null : before, now);
  useReckoning.setState({ reckoned: updateReckoning(before, fix, steered, now) });
}

/**
 * Whether the fix that the reckoning uses was withdrawn, because the receiver has hung or lost its satellites since an earlier one.
 * While the reckoning goes on without a fix, only a clock that was set back makes the boat's last position seem earlier.
 */
const isWithdrawn = (reckoned: Reckoned | null, before: BoatPosition | null, now: BoatPosition) =>
  reckoned?.at === reckoned?.fix.at && before?.source === now.source && now.at < before.at;

const UPDATE_MS = 1000;
const SAVE_MS = 10_000;

function save() {
  if (!useBoat.getState().isSimulated) savedReckoning.write(useReckoning.getState().reckoned);
}

/**
 * Keeps the boat's position by dead reckoning up to date, even while the layer is off, since the fix can be lost at any
 * time. Returns the clean-up.
 */
export function openReckoning(): () => void {
  const timers = [setInterval(update, UPDATE_MS), setInterval(save, SAVE_MS)];
  const unsubscribe = [
    onChangeOf(useBoat, ({ isSimulated, position }, before) => {
      if (isSimulated !== before.isSimulated) useReckoning.setState({ reckoned: null });
      else if (position && isWithdrawn(useReckoning.getState().reckoned, before.position, position))
        useReckoning.setState(({ reckoned }) => ({
          reckoned: updateReckoning(reckoned, position, null, Date.now()),
        }));
    }),
    whenClockIsSet((byMs) => {
      const { reckoned } = useReckoning.getState();
      if (!reckoned) return;
      const now = Date.now();
      const shifted = (timeMs: number) => byNewClock(timeMs, byMs, now);
      const { at, steeredAt, fix } = reckoned;
      useReckoning.setState({
        reckoned: {
          ...reckoned,
          at: shifted(at),
          steeredAt: shifted(steeredAt),
          fix: { ...fix, at: shifted(fix.at) },
        },
      });
    }),
  ];
  return () => {
    for (const timer of timers) clearInterval(timer);
    for (const stop of unsubscribe) stop();
  };
}
