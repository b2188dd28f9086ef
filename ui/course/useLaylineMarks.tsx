import { useMemo } from 'react';
import { initialBearingDeg, type LatLng } from '../../common/sphere';
import type { Text } from '../core/i18n/texts';
import { useNow } from '../core/kit/useNow';
import { positionNow, useBoat } from '../core/session/useBoat';
import { useLayerTime } from '../core/session/useLayerTime';
import { hourShown } from '../core/session/useShown';
import { resolveCurrentAt } from '../ocean/currents/currentSources';
import { nextMarkOf } from '../onboard/autopilot/sentRoute';
import { trueWind } from '../onboard/signalk/trueWind';
import { useInstruments } from '../onboard/signalk/useInstruments';
import { courseOf } from '../planning/routes/legOfBoat';
import { activeRoute, useUserRoutes } from '../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../routing/polar/usePolarSelection';
import { useLoadedWeatherForWarnings, usePlaceForecasts } from '../weather/at/useWeatherAt';
import { weatherAt } from '../weather/at/weatherAt';
import { laylines as texts } from './courseTexts';
import { type MarkWind, type WayToMark, wayToMark } from './laylines';

const NO_PLACES: readonly LatLng[] = [];
/** Laylines are redrawn at this interval, not at each fix: a line that moves constantly is hard to click. */
const REDRAW_MS = 5000;

/** A mark of the active route, with the wind there and the laylines to it. */
export interface LaylineMark extends WayToMark {
  position: LatLng;
  wind: MarkWind;
  /** Source of the wind: instruments, GRIB file or forecast. */
  source: Text;
}

/**
 * The laylines to the marks of the active route. All marks use the wind that is measured on board. Without it, each mark
 * uses its forecast for the time shown on the chart.
 */
export function useLaylineMarks() {
  const route = useUserRoutes(activeRoute);
  const polar = usePolarSelection(activePolar);
  const now = useNow(REDRAW_MS);
  const onHand = useLoadedWeatherForWarnings();
  const boat = useBoat.getState();
  const boatPosition = positionNow(boat, Date.now());
  const measuredWind = trueWind(useInstruments.getState().data, Date.now());
  const shownTime = hourShown(useLayerTime({ hourOnly: texts.layer, isDrawn: measuredWind === null }));
  const waypoints = route?.waypoints;
  const positions = useMemo(() => (waypoints ?? []).map(({ lat, lng }) => ({ lat, lng })), [waypoints]);
  const { phase, retry } = usePlaceForecasts(measuredWind ? NO_PLACES : positions);
  const next =
    route && boatPosition
      ? positions[nextMarkOf(route, { ...boatPosition, course: courseOf(boat) })]
      : undefined;

  function laylineMark(position: LatLng): LaylineMark | null {
    const timeMs = measuredWind ? now : shownTime;
    const { wind: forecast } = weatherAt(onHand, position, timeMs);
    const wind =
      measuredWind ?? (forecast && { speedKn: forecast.value.speed, fromDeg: forecast.value.direction });
    if (!wind) return null;
    // For the next mark, the current at the boat's position is used. Without a polar its effect can't be calculated.
    const currentPosition = position === next && boatPosition ? boatPosition : position;
    const current = polar && resolveCurrentAt(onHand, currentPosition, timeMs);
    // Rounded, so that small changes redraw nothing.
    const markWind: MarkWind = {
      speedKn: Math.round(wind.speedKn),
      fromDeg: Math.round(wind.fromDeg),
      current: current && {
        velocity: Math.round(current.velocity * 10) / 10,
        direction: Math.round(current.direction),
      },
    };
    const from = positions[positions.indexOf(position) - 1] ?? boatPosition;
    const legBearing = from
      ? Math.round(initialBearingDeg(from.lat, from.lng, position.lat, position.lng))
      : markWind.fromDeg + 180; // without a start, a leg dead before the wind is assumed
    const forecastSource = forecast?.source === 'file' ? texts.sourceFile : texts.sourceForecast;
    const source = measuredWind ? texts.sourceBoat : forecastSource;
    return { position, wind: markWind, source, ...wayToMark(polar, legBearing, markWind) };
  }

  // The first mark is the start of the route, and gets laylines only while the boat is on its way there.
  const markPositions = positions.filter((mark, i) => i > 0 || mark === next || positions.length === 1);
  const marks = markPositions.flatMap((position) => laylineMark(position) ?? []);
  return {
    hasRoute: positions.length > 0,
    marks,
    /** The mark that the boat sails to; undefined while the boat's position or the wind at the mark is unknown. */
    nextMark: marks.find(({ position }) => position === next),
    /** Number of marks whose wind is unknown, and the state of the forecast for them. */
    missingCount: markPositions.length - marks.length,
    phase,
    retry,
    boat: { lat: boatPosition?.lat ?? 0, lng: boatPosition?.lng ?? 0, speed: boat.speed ?? 0 },
  };
}
