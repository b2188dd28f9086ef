import { DAY_MS } from '../../../common/utcTime';
import { localTime } from '../../core/i18n/clock';
import { defineTexts, inBothLanguages } from '../../core/i18n/texts';
import { reportProblem, useProblems } from '../../core/store/problems';
import { onVesselMessage, type VesselMessage } from './vesselMessages';

const texts = defineTexts({
  differs: [
    'This computer’s clock shows {{clock}}, the GPS {{gps}}. Check the clock: tides and the age of forecasts depend on it.',
    'L’horloge de cet ordinateur indique {{clock}}, le GPS {{gps}}. Vérifiez-la : marées et âge des prévisions en dépendent.',
  ],
});

const PROBLEM = 'clock-by-gps';
const TIME = 'navigation.datetime';

/** A smaller error matters neither for tides nor for forecasts. */
const TOLERANCE_MS = 10 * 60_000;
/** The times of a running GPS follow each other sooner. That of one that was switched off stays in the server. */
const LONGEST_PAUSE_MS = 60_000;

/** An old GPS lives 1,024 weeks in the past or future, because the satellites send no more digits of the week. */
const ERA_MS = 1024 * 7 * DAY_MS;
/** When this program was written: a GPS that is right shows a later time. One without a fix can begin in 1980. */
const EARLIEST_MS = Date.UTC(2026, 0);

const PARTS = {
  day: 'numeric',
  month: 'short',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
} as const;
const timeText = (timeMs: number) => inBothLanguages((language) => localTime(timeMs, PARTS, language));

/**
 * Tells the sailor when no running GPS receiver has agreed with this computer's clock for a minute. A small computer without a battery
 * for its clock, started away from a network, continues at the time when it was switched off. Returns the unsubscribe function.
 */
export function compareClockWithGps(): () => void {
  /** The last time of each receiver, by its source. */
  const lastGpsMs = new Map<string, number>();
  /** When the clock was last right; until then, when the first receiver was heard. */
  let rightAtMs: number | undefined;
  let isTold = false;
  const compare = (source: string, gpsMs: number, clockMs: number) => {
    const isPossible = gpsMs >= EARLIEST_MS && gpsMs < EARLIEST_MS + ERA_MS;
    const lastMs = lastGpsMs.get(source) ?? Number.NaN;
    if (!isPossible || gpsMs === lastMs) return;
    lastGpsMs.set(source, gpsMs);
    const isRunning = Math.abs(gpsMs - lastMs) < LONGEST_PAUSE_MS;
    if (!isRunning) return;
    rightAtMs ??= clockMs;
    if (Math.abs(gpsMs - clockMs) <= TOLERANCE_MS) {
      rightAtMs = clockMs;
      if (isTold) useProblems.getState().putAway(PROBLEM);
      isTold = false;
    } else if (!isTold && Math.abs(clockMs - rightAtMs) >= LONGEST_PAUSE_MS) {
      const values = { clock: timeText(clockMs), gps: timeText(gpsMs) };
      reportProblem({ id: PROBLEM, text: texts.differs, values });
      isTold = true;
    }
  };
  return onVesselMessage(({ isOwn, updates, measuredAt }: VesselMessage) => {
    if (!isOwn) return;
    for (const update of updates)
      for (const { path, value } of update.values ?? [])
        if (path === TIME)
          compare(update.$source ?? '', Date.parse(String(value)), measuredAt(path, update, value));
  });
}
