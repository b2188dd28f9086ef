import { circleMarker, type LayerGroup } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { cachedForecasts } from '../../core/net/forecastCache';
import { dayAt } from '../../core/net/forecastPoint';
import { useReportState } from '../../core/net/reportState';
import { useShown } from '../../core/session/useShown';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { useForecastOnTheWay, usePassageAhead } from '../../routing/passage/usePassage';
import { useWeatherAtForWarnings } from '../../weather/at/useWeatherAt';
import { isOldWeather } from '../../weather/at/weatherAt';
import { seaState, wavePeriodClass } from '../../weather/seaState';
import { comfort as texts } from '../texts';
import { type ComfortHere, comfortAt } from './seaComfort';

const COMFORT_SAMPLE_NM = 50;
const COMFORT_MARKER_RADIUS = 12;
const COAST_NM = 30;

/**
 * How comfortable the sea will be along the active route, or what is left of it, at the moment that the chart shows.
 */
export function SeaComfortOverlay() {
  const t = useText();
  const ahead = usePassageAhead();
  const at = useShown((s) => s.at);
  const span = useShown((s) => s.span);
  const weatherAt = useWeatherAtForWarnings();
  const centreLng = useCentreLongitude();
  const now = useNow(HOUR_MS);
  const legs = ahead?.toReckon.legs;
  const places = useMemo(() => resampleRouteEveryNm(legs?.flat() ?? [], COMFORT_SAMPLE_NM), [legs]);
  const { isLoading, hasFailed, refetch: askAnew } = useForecastOnTheWay(ahead?.passage ?? null);
  const known = useMemo(
    () =>
      places.flatMap((place) => {
        const here = comfortAt(weatherAt, place, { at, span });
        return here ? [{ place, here }] : [];
      }),
    [places, weatherAt, at, span],
  );
  useReportState(stateOf(), askAnew);
  function stateOf(): AnswerState | null {
    if (places.length === 0) return { phase: 'failed', reason: t(texts.noRoute) };
    // Wave models end before the coast, and there the way begins and ends.
    const isOffHarbour = (place: LatLng) =>
      [places[0], places.at(-1)].some(
        (end) => end && haversineNm(place.lat, place.lng, end.lat, end.lng) <= COAST_NM,
      ) && weatherAt(place, at).wind !== null;
    const lacking = places.filter((place) => !known.some((other) => other.place === place));
    if (!hasFailed && lacking.every(isOffHarbour)) {
      if (known.length === 0) return { phase: 'nothing', reason: { text: texts.harboursOnly } };
      const times = known.flatMap(({ here }) => here.fetchedAt ?? []);
      const fetchedAt = times.length > 0 ? Math.min(...times) : null;
      return { phase: 'ready', fetchedAt, isOld: isOldWeather(fetchedAt, now) };
    }
    if (isLoading) return { phase: 'loading' };
    // Who sails for weeks, or leaves in weeks, outlasts any forecast.
    if (known.length > 0) return { phase: 'failed', reason: t(texts.partly), isShort: true };
    return { phase: hasFailed ? 'failed' : 'nothing', reason: t(texts.unknown) };
  }
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { place, here } of known) {
        const { color } = here.comfort;
        const look = { radius: COMFORT_MARKER_RADIUS, color, weight: 2, opacity: 0.9, fillOpacity: 0.7 };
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

/** The temperature of the sea changes so little over so many miles. */
const SAME_WATER_NM = 30;

/** Out of the nearest forecast that tells it for that day. */
function seaTemperature({ lat, lng }: LatLng, timeMs: number): number | null {
  let [temperature, nearestNm]: [number | null, number] = [null, SAME_WATER_NM];
  for (const forecast of cachedForecasts()) {
    const nm = haversineNm(lat, lng, forecast.lat, forecast.lng);
    const told = nm <= nearestNm ? dayAt(forecast.marine, timeMs)?.seaSurfaceTemp : null;
    if (told != null) [temperature, nearestNm] = [told, nm];
  }
  return temperature;
}

function comfortTooltipHtml(
  { comfort, sea, windKn }: ComfortHere,
  seaTemperatureC: number | null,
  t: TextLookup,
): string {
  const { waveHeight, wavePeriod, swellHeight, swellPeriod } = sea;
  const colour = `style="color:${comfort.color}"`;
  const line = (label: keyof typeof texts, value: string) => `${t(texts[label])}: ${value}`;
  const state = waveHeight !== null && `${formatNumber(waveHeight, 1)}m — ${t(seaState(waveHeight).label)}`;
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
