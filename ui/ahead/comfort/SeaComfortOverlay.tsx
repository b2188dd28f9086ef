import { circleMarker, type LayerGroup } from 'leaflet';
import { useCallback, useMemo } from 'react';
import { haversineNm, type LatLng, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatWithUnit } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { seaState } from '../../core/i18n/weatherNames';
import { common } from '../../core/kit/texts';
import { useNow } from '../../core/kit/useNow';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { AnswerState } from '../../core/net/answer';
import { cachedForecasts } from '../../core/net/forecastCache';
import { dayAt } from '../../core/net/forecastPoint';
import { useReportState } from '../../core/net/reportState';
import { useLayerTime } from '../../core/session/useLayerTime';
import { resampleRouteEveryNm } from '../../planning/routes/alongRoute';
import { useForecastOnTheWay, usePassage, usePassageInput } from '../../routing/passage/usePassage';
import { useWeatherAtForWarnings } from '../../weather/at/useWeatherAt';
import { isOldWeather } from '../../weather/at/weatherAge';
import { wavePeriodClass } from '../../weather/seaState';
import { comfort as texts } from '../texts';
import { type ComfortAtPlace, comfortAt } from './seaComfort';

const COMFORT_SAMPLE_NM = 50;
const COMFORT_MARKER_RADIUS = 12;
/** Width of the strip along the coast that wave models don't cover. */
const COAST_NM = 30;

/**
 * Draws a circle every 50 miles along the remaining route, coloured by the sea's comfort at the time shown on the
 * chart.
 */
export function SeaComfortOverlay() {
  const t = useText();
  const passage = usePassage();
  const moment = useLayerTime();
  const weatherAt = useWeatherAtForWarnings();
  const centreLng = useCentreLongitude();
  const now = useNow(HOUR_MS);
  const legs = usePassageInput()?.legs;
  const places = useMemo(() => resampleRouteEveryNm(legs?.flat() ?? [], COMFORT_SAMPLE_NM), [legs]);
  const { isLoading, hasFailed, refetch } = useForecastOnTheWay(passage);
  const samples = useMemo(
    () =>
      places.flatMap((place) => {
        const comfort = comfortAt(weatherAt, place, moment);
        return comfort ? [{ place, comfort }] : [];
      }),
    [places, weatherAt, moment],
  );
  useReportState(layerState(), refetch);
  function layerState(): AnswerState | null {
    if (places.length === 0) return { phase: 'failed', reason: t(texts.noRoute) };
    const isNearHarbour = (place: LatLng) =>
      [places[0], places.at(-1)].some(
        (end) => end && haversineNm(place.lat, place.lng, end.lat, end.lng) <= COAST_NM,
      );
    // Wave models have no data near the coast, so near the ends of the route it is enough to know the wind.
    const mayLackWaves = (place: LatLng) =>
      isNearHarbour(place) && weatherAt(place, moment.from).wind !== null;
    const unknownPlaces = places.filter((place) => !samples.some((sample) => sample.place === place));
    if (!hasFailed && unknownPlaces.every(mayLackWaves)) {
      if (samples.length === 0) return { phase: 'nothing', reason: { text: texts.harboursOnly } };
      const times = samples.flatMap(({ comfort }) => comfort.fetchedAt ?? []);
      const fetchedAt = times.length > 0 ? Math.min(...times) : null;
      return { phase: 'ready', fetchedAt, isOld: isOldWeather(fetchedAt, now) };
    }
    if (isLoading) return { phase: 'loading' };
    // A passage that lasts for weeks, or begins in some weeks, is never wholly covered by a forecast.
    if (samples.length > 0) return { phase: 'failed', reason: t(texts.partly), isShort: true };
    return { phase: hasFailed ? 'failed' : 'nothing', reason: t(texts.unknown) };
  }
  const draw = useCallback(
    (group: LayerGroup) => {
      for (const { place, comfort } of samples) {
        const { color } = comfort.rating;
        const look = { radius: COMFORT_MARKER_RADIUS, color, weight: 2, opacity: 0.9, fillOpacity: 0.7 };
        circleMarker([place.lat, unwrapLongitude(place.lng, centreLng)], look)
          .bindTooltip(() => comfortTooltipHtml(comfort, seaTemperature(place, moment.at), t), {
            direction: 'top',
            offset: [0, -COMFORT_MARKER_RADIUS],
          })
          .addTo(group);
      }
    },
    [samples, centreLng, moment, t],
  );
  useLayerGroup(draw);
  return null;
}

/** Within this distance the sea's temperature hardly changes. */
const SAME_WATER_NM = 30;

/** The sea's temperature in °C, from the nearest cached forecast that has one for that day. */
function seaTemperature({ lat, lng }: LatLng, timeMs: number): number | null {
  let temperatureC: number | null = null;
  let nearestNm = SAME_WATER_NM;
  for (const forecast of cachedForecasts()) {
    const distanceNm = haversineNm(lat, lng, forecast.lat, forecast.lng);
    const forecastC = distanceNm <= nearestNm ? dayAt(forecast.marine, timeMs)?.seaSurfaceTemp : null;
    if (forecastC == null) continue;
    temperatureC = forecastC;
    nearestNm = distanceNm;
  }
  return temperatureC;
}

function comfortTooltipHtml(
  { rating, sea, windKn }: ComfortAtPlace,
  seaTemperatureC: number | null,
  t: TextLookup,
): string {
  const { waveHeight, wavePeriod, swellHeight, swellPeriod } = sea;
  const colour = `style="color:${rating.color}"`;
  const figure = (label: keyof typeof texts, value: string) =>
    `${t(texts[label])}${t(common.colon)} ${value}`;
  const tenths = (value: number, unit: string) => formatWithUnit(value, unit, 1);
  const lines = [
    `<b ${colour}>${figure('comfort', `${rating.index}/10`)}</b>`,
    `<span ${colour}>${t(rating.label)}</span>`,
    '',
  ];
  if (waveHeight !== null)
    lines.push(figure('waves', `${tenths(waveHeight, 'm')} — ${t(seaState(waveHeight).label)}`));
  if (wavePeriod)
    lines.push(figure('period', `${tenths(wavePeriod, 's')} (${t(wavePeriodClass(wavePeriod))})`));
  if (swellHeight && swellHeight > 0.1)
    lines.push(
      figure('swell', `${tenths(swellHeight, 'm')}${swellPeriod ? ` / ${tenths(swellPeriod, 's')}` : ''}`),
    );
  lines.push(figure('wind', `${Math.round(windKn)} kts`));
  if (seaTemperatureC !== null) lines.push(figure('sst', tenths(seaTemperatureC, '°C')));
  return lines.join('<br>');
}
