/*
 * Draws circles along the active route, coloured by how comfortable the sea will be, and reports
 * how complete that picture is. The route is resampled into rounded places, missing forecasts for
 * them are requested, and each place with enough weather gets its comfort. From that one list come
 * both the reported state and the markers with their tooltips. The component itself renders
 * nothing.
 */
import { circleMarker, type LayerGroup } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { dayAt } from '../../core/net/forecastPoint';
import { pointForecastCache } from '../../core/net/pointForecast';
import { useReportState } from '../../core/net/reportState';
import { useShown } from '../../core/session/useShown';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useBeyondFile, useJudgedWeatherAt, usePlaceForecasts } from '../at/useWeatherAt';
import { isOldWeather } from '../at/weatherAt';
import { seaState, wavePeriodClass } from '../seaState';
import { comfort as texts } from '../texts';
import { resampleRouteEveryNm } from './alongRoute';
import { type ComfortHere, comfortAt } from './seaComfort';

const COMFORT_SAMPLE_NM = 50;
/**
 * In pixels, as Leaflet measures a circle marker; the tooltip is raised by the same amount to
 * clear the circle.
 */
const COMFORT_MARKER_RADIUS = 12;

/** As exact as the forecast needs it, so that a slightly moved route asks nothing anew. */
const hundredth = (degrees: number) => Math.round(degrees * 100) / 100;

const WIND_AND_SEA = ['wind', 'sea'] as const;

/** How comfortable the sea will be along the active route, at the moment that the chart shows. */
export function SeaComfortOverlay() {
  const t = useText();
  const waypoints = useUserRoutes(activePassage)?.waypoints;
  const at = useShown((s) => s.at);
  const span = useShown((s) => s.span);
  const weatherAt = useJudgedWeatherAt();
  const centreLng = useCentreLongitude();
  const now = useNow(HOUR_MS);
  const places = useMemo(
    () =>
      resampleRouteEveryNm(waypoints ?? [], COMFORT_SAMPLE_NM).map(({ lat, lng }) => {
        // 43.2871 becomes 43.29. `seaTemperature` builds its cache key from these rounded numbers,
        // so both must keep the same rounding.
        return { lat: hundredth(lat), lng: hundredth(lng) };
      }),
    [waypoints],
  );
  const { phase, retry } = usePlaceForecasts(useBeyondFile(places, at, WIND_AND_SEA));
  // Places without a comfort drop out, which is why the lengths of `known` and `places` can be
  // compared below.
  const known = useMemo(
    () =>
      places.flatMap((place) => {
        const here = comfortAt(weatherAt, place, { at, span });
        return here ? [{ place, here }] : [];
      }),
    [places, weatherAt, at, span],
  );
  useReportState(stateOf(), retry);
  function stateOf(): AnswerState | null {
    if (places.length === 0) return { phase: 'failed', reason: t(texts.noRoute) };
    // Comes before the test of `phase`: once all places are known, the state is ready, whatever
    // the fetch is doing.
    if (known.length === places.length) {
      const times = known.flatMap(({ here }) => here.fetchedAt ?? []);
      // The oldest fetch time stands for the whole route. `Math.min` of nothing would be Infinity,
      // hence the null.
      const fetchedAt = times.length > 0 ? Math.min(...times) : null;
      return { phase: 'ready', fetchedAt, isOld: isOldWeather(fetchedAt, now) };
    }
    // Markers of known places are still drawn when this reports a failure.
    return phase === 'loading' ? { phase } : { phase: 'failed', reason: t(texts.partly) };
  }
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { place, here } of known) {
        const { color } = here.comfort;
        const look = { radius: COMFORT_MARKER_RADIUS, color, weight: 2, opacity: 0.9, fillOpacity: 0.7 };
        // The longitude is unwrapped around the chart's centre so that a route across 180° stays
        // together. The tooltip is a function, so its text is built on opening, with the sea
        // temperature cached by then.
        circleMarker([place.lat, unwrapLongitude(place.lng, centreLng)], look)
          .bindTooltip(() => comfortTooltipHtml(here, seaTemperature(place, at), t), {
            direction: 'top',
            offset: [0, -COMFORT_MARKER_RADIUS],
          })
          .addTo(group);
      }
    },
    [known, centreLng, at, t],
  );
  useLayerGroup(draw);
  return null;
}

/**
 * Null when the place has no cached marine forecast or that day has no temperature.
 */
const seaTemperature = ({ lat, lng }: LatLng, timeMs: number) =>
  dayAt(pointForecastCache.get(`${lat},${lng}`)?.marine ?? [], timeMs)?.seaSurfaceTemp ?? null;

function comfortTooltipHtml(
  { comfort, sea, windKn }: ComfortHere,
  seaTemperatureC: number | null,
  t: TextLookup,
): string {
  const { waveHeight, wavePeriod, swellHeight, swellPeriod } = sea;
  const colour = `style="color:${comfort.color}"`;
  const line = (label: keyof typeof texts, value: string) => `${t(texts[label])}: ${value}`;
  // Tested against null, so a flat sea of 0 m still gets its line.
  const state = waveHeight !== null && `${formatNumber(waveHeight, 1)}m — ${t(seaState(waveHeight).label)}`;
  // Lines without a value are left out. A period of 0 counts as missing, and swell has to be above
  // 0.1 m; its period is added if there is one.
  return [
    `<b ${colour}>${line('comfort', `${comfort.index}/10`)}</b>`,
    `<span ${colour}>${t(comfort.label)}</span>`,
    '',
    ...(state ? [line('waves', state)] : []),
    ...(wavePeriod
      ? [line('period', `${formatNumber(wavePeriod, 1)}s (${t(wavePeriodClass(wavePeriod))})`)]
      : []),
    ...(swellHeight && swellHeight > 0.1
      ? [
          line(
            'swell',
            `${formatNumber(swellHeight, 1)}m${swellPeriod ? ` / ${formatNumber(swellPeriod, 1)}s` : ''}`,
          ),
        ]
      : []),
    line('wind', `${Math.round(windKn)} kn`),
    ...(seaTemperatureC === null ? [] : [line('sst', `${formatNumber(seaTemperatureC, 1)}°C`)]),
  ].join('<br>');
}
