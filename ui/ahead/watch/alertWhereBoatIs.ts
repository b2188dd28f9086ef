import { maxBy } from '../../../common/maxBy';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { inBothLanguages, textsIn } from '../../core/i18n/texts';
import { dangerMessage } from '../../routing/departures/reasonText';
import { departures } from '../../routing/texts';
import { type AlertThresholds, limitsAt } from '../../weather/alertThresholds';
import { judgedParts } from '../../weather/assessmentTexts';
import { assessWeather, type WeatherPart } from '../../weather/assessWeather';
import { allowsAllClear, type WeatherHour } from '../../weather/at/weatherAt';
import { type CycloneAdvisories, cycloneRiskOn, isTooNear } from '../../weather/cyclones/cycloneAdvisories';
import { figuresOf, shareOfDangerLimit } from '../../weather/reachedLimits';
import { stayAt } from '../danger/cycloneDays';
import { missingPartsOf } from '../danger/routeDanger';
import { reasonsText } from '../danger/watchTexts';
import { cycloneOf, galeAround, type PredictiveAlert } from './predictiveAlerts';
import { predictive } from './predictiveTexts';

/** A boat that is sailing, but not on her planned passage. */
export interface BoatElsewhere extends LatLng {
  /** She is off a harbour of her route: on a day sail, or just setting out. */
  isOffHarbour?: boolean;
}

/** By then she is elsewhere. */
const HOURS = 24;
/** Off a harbour she is back by then, or gone on her passage. */
const HOURS_OFF_HARBOUR = 8;

/**
 * Alert for the weather beyond the limits that comes soon to where a boat is sailing. If there is none, but some of it is unknown, the
 * alert says that. Null if all is known and within the limits.
 */
export function alertWhereBoatIs(
  hours: readonly WeatherHour[],
  { lat, lng, isOffHarbour = false }: BoatElsewhere,
  limits: AlertThresholds,
  nowMs: number,
): PredictiveAlert | null {
  const limitsHere = limitsAt(limits, lat);
  const isGale = (hour: WeatherHour) => assessWeather([hour], limitsHere)?.severity === 'danger';
  const count = isOffHarbour ? HOURS_OFF_HARBOUR : HOURS;
  // A gale that begins by then counts for up to a day more: it is notified once, as the storm that it grows to.
  const latest = hours.slice(0, count + HOURS);
  const galeEnd = latest.findIndex((hour, i) => i >= count - 1 && !isGale(hour));
  const coming = latest.slice(0, galeEnd < 0 ? undefined : Math.max(count, galeEnd));
  const worst = assessWeather(coming, limitsHere);
  if (worst) {
    const first = coming.find((hour) => assessWeather([hour], limitsHere)?.severity === worst.severity);
    const strainOf = (hour: WeatherHour) => shareOfDangerLimit(figuresOf(hour), limitsHere);
    const strongest = maxBy(coming, strainOf) ?? first;
    const reasons = inBothLanguages((language) => reasonsText(worst, textsIn(language)));
    return {
      lat,
      lng,
      type: 'weather_here',
      timeMs: first?.timeMs ?? nowMs,
      severity: worst.severity,
      strain: strongest ? strainOf(strongest) : 0,
      gale: strongest && isGale(strongest) ? galeAround(strongest.timeMs, coming.filter(isGale)) : undefined,
      message: predictive.weatherHere,
      values: { reasons },
      isQuiet: isOffHarbour && worst.severity === 'warning', // a fresh breeze on a day sail
    };
  }
  const missing = new Set(coming.flatMap((hour) => missingPartsOf(hour, nowMs)));
  const isQuiet = !missing.has('wind'); // the marine service has no waves in many bays
  return missing.size === 0 ? null : unknownHere({ lat, lng }, [...missing], isQuiet, nowMs);
}

/**
 * Alert for a boat at anchor, adrift or in harbour, if her wind isn't known for the whole coming day. It rings no alarm: without a network
 * that would sound at every berth.
 */
export function alertOfUnknownWind(
  hours: readonly WeatherHour[],
  place: LatLng,
  nowMs: number,
): PredictiveAlert | null {
  const isKnown = hours.slice(0, HOURS).every(({ wind }) => allowsAllClear(wind, nowMs));
  return isKnown ? null : unknownHere(place, ['wind'], true, nowMs);
}

function unknownHere(
  { lat, lng }: LatLng,
  missing: readonly WeatherPart[],
  isQuiet: boolean,
  nowMs: number,
): PredictiveAlert {
  const parts = inBothLanguages((language) =>
    missing.map((part) => textsIn(language)(judgedParts[part])).join(', '),
  );
  return {
    lat,
    lng,
    type: 'unknown_here',
    timeMs: nowMs,
    severity: 'warning',
    message: predictive.unknownHere,
    values: { parts },
    isQuiet,
  };
}

/** The forecasts of cyclones err by hundreds of miles later than this. */
const CYCLONE_MS = 2 * DAY_MS;

/**
 * Alert for a cyclone that the advisories bring to where the boat is, whatever passage she has planned. In the season it also tells that
 * there are no advisories, without an alarm.
 */
export function cycloneWhereBoatIs(
  { lat, lng }: LatLng,
  advisories: CycloneAdvisories,
  nowMs: number,
): PredictiveAlert | null {
  const cyclone = cycloneRiskOn(stayAt({ lat, lng }, nowMs, nowMs + CYCLONE_MS), advisories, nowMs);
  if (!cyclone || cyclone.reason === 'cyclonesUnchecked') return null;
  const { reason, name = '', atMs = nowMs } = cyclone;
  const isCone = reason === 'cyclone' && !isTooNear(cyclone);
  return {
    lat,
    lng,
    type: 'weather_here',
    timeMs: atMs,
    severity: reason === 'cyclone' ? 'danger' : 'warning',
    message: isCone ? predictive.coneHere : dangerMessage(reason, { route: null, cyclone }),
    values: { name: name || { text: departures.unnamed } },
    danger: reason,
    isQuiet: reason === 'noAdvisories',
    ...cycloneOf(cyclone),
  };
}
