import * as v from 'valibot';
import { create } from 'zustand';
import { onChangeOf } from '../../core/kit/reportFaults';
import { type Boat, finePosition, useBoat } from '../../core/session/useBoat';
import { whenClockIsSet } from '../../core/session/whenClockIsSet';
import { cachedValue, transientKey } from '../../core/store/storedValue';
import { trueWind } from '../../onboard/signalk/trueWind';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { type Reckoned, reckonOn, type Steered } from './deadReckoning';

/** Where the boat is by dead reckoning. It is kept up whether it is shown or not: nobody knows when the fix is lost. */
export const useReckoning = create<{ reckoned: Reckoned | null }>()(() => ({ reckoned: null }));

/** Compass and log; the course and speed over ground stand in. Null unless they are told now. */
export function steeredNow(
  { heading, course, speed, speedThroughWater }: Boat,
  hasFix: boolean,
  now: number,
): Steered | null {
  const [bow, speedKn] = [heading ?? course, hasFix ? speed : (speedThroughWater ?? speed)];
  if (bow === null || speedKn === null) return null;
  return { heading: bow, speedKn, wind: trueWind(useInstruments.getState().data, now) };
}

function reckon() {
  const now = Date.now();
  const boat = useBoat.getState();
  const fix = finePosition(boat, now);
  // After a start without a receiver the last position that the boat's server remembers serves.
  const remembered = boat.position?.source === 'instruments' ? boat.position : null;
  const before = useReckoning.getState().reckoned ?? reckonOn(null, remembered, null, now);
  useReckoning.setState({ reckoned: reckonOn(before, fix, steeredNow(boat, fix !== null, now), now) });
}

const RECKON_MS = 1000;
const KEEP_MS = 10_000;
/** From an older one the boat may be anywhere. */
const LATEST_MS = 3_600_000;

const Kept = v.object({
  lat: v.number(),
  lng: v.number(),
  at: v.number(),
  steeredAt: v.number(),
  speedKn: v.number(),
  blindNm: v.number(),
  fix: v.object({ lat: v.number(), lng: v.number(), at: v.number() }),
});
/** A new start while the receiver is jammed goes on from there. */
const kept = cachedValue<Reckoned | null>(transientKey('brivanta-reckoning'), v.nullable(Kept), null);

function takeKept() {
  const reckoned = kept.read();
  const ageMs = Date.now() - (reckoned?.at ?? 0);
  if (reckoned && ageMs >= 0 && ageMs < LATEST_MS) useReckoning.setState({ reckoned });
}

function keep() {
  if (!useBoat.getState().isSimulated) kept.write(useReckoning.getState().reckoned);
}

export function openReckoning(): () => void {
  takeKept();
  const timers = [setInterval(reckon, RECKON_MS), setInterval(keep, KEEP_MS)];
  const stops = [
    onChangeOf(useBoat, ({ isSimulated }, before) => {
      if (isSimulated !== before.isSimulated) useReckoning.setState({ reckoned: null });
    }),
    whenClockIsSet((byMs) =>
      useReckoning.setState(({ reckoned }) => ({
        reckoned: reckoned && {
          ...reckoned,
          at: reckoned.at + byMs,
          steeredAt: reckoned.steeredAt + byMs,
          fix: { ...reckoned.fix, at: reckoned.fix.at + byMs },
        },
      })),
    ),
  ];
  return () => {
    for (const timer of timers) clearInterval(timer);
    for (const stop of stops) stop();
  };
}
