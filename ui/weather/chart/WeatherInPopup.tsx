/*
 * Adds a weather section to the popup that opens on the water. At the click, the loaded weather
 * decides whether there is a section at all. Its content is a component that subscribes to the
 * weather, the shown time and the warning limits, so an open popup follows when these change. For
 * a single hour it shows that hour's values, for a day the summary that spotOfHours makes of its
 * hours.
 */
import { compass8 } from '../../../common/compass';
import type { LatLng } from '../../../common/sphere';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { beaufort, weatherNames } from '../../core/i18n/weatherNames';
import kit from '../../core/kit/kit.module.css';
import { useWaterSection } from '../../core/map/waterPopup';
import { hoursIn, type Moment, useShown } from '../../core/session/useShown';
import { useAlertThresholds } from '../alertThresholds';
import { getLoadedWeather } from '../at/getLoadedWeather';
import { useLoadedWeather } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { hourlyWeather, type LoadedWeather } from '../at/weatherAt';
import { momentText } from '../momentText';
import { placeWind } from '../place/placeWindTexts';
import { tooltips } from './texts';
import { spotOfHours, windOf } from './weatherSpot';

/** The weather of the shown hour, or of all that count of the shown day. */
const shownHours = (loadedWeather: LoadedWeather, place: LatLng, shown: Moment) =>
  hourlyWeather(loadedWeather, place, shown.from, hoursIn(shown).length);

/** Adds the loaded weather to the popup of a click on the water. */
export function WeatherInPopup() {
  const t = useText();
  useWaterSection(5, (position) => {
    // Runs in a callback, where hooks can't be called, so weather and time are read from the
    // stores directly.
    const hours = shownHours(getLoadedWeather(), position, useShown.getState());
    // Pressure alone isn't enough for a section: at least one hour must have wind or sea.
    return hours.some(({ wind, sea }) => wind || sea)
      ? { title: t(weatherNames.wind), content: <WeatherThere position={position} /> }
      : null;
  });
  return null;
}

/** The weather at a position, at the time that the chart shows: of a whole day the worst, as in the chart's symbols. */
function WeatherThere({ position }: { position: LatLng }) {
  const t = useText();
  const language = useContentLanguage();
  const shown = useShown();
  const limits = useAlertThresholds((s) => s.thresholds);
  // Same lookup as at the click, but through hooks. The list may have become empty since then,
  // which is why hour is read with optional chaining below.
  const hours = shownHours(useLoadedWeather(), position, shown);
  const [hour] = hours;
  // Stays null while a single hour is shown. The three values below then come from the first hour.
  const day = shown.span === 'day' ? spotOfHours(position, hours, shown, limits) : null;
  const wind = day ? windOf(day) : hour?.wind?.value;
  const waveM = day ? day.sea?.waveHeight : hour?.sea?.value.height;
  const hPa = day ? day.pressure?.hPa : hour?.pressure?.value;
  const from = (degrees: number) => formatLetters(compass8(degrees));
  // Missing values leave a falsy entry, which is filtered out before joining. The comparisons with
  // null let a wave height or gust of 0 through, which a plain truth test would drop. The Beaufort
  // force is taken from the unrounded speed, so 10.6 kts is printed as 11 but classed as 10.6. A
  // question mark follows the name of wind or waves where the day's summary marks them as unsure.
  const parts = [
    wind &&
      `${t(weatherNames.wind)} ${t(placeWind.cell, {
        speed: Math.round(wind.speed),
        from: from(wind.direction),
      })} (BF ${beaufort(wind.speed).force})`,
    wind?.gust != null && `${t(weatherNames.gusts)} ${Math.round(wind.gust)} kts`,
    day?.unsure?.has('wind') && `${t(weatherNames.wind)} ?`,
    waveM != null && `${t(weatherNames.waves)} ${formatNumber(waveM, 1)} m`,
    day?.unsure?.has('waves') && `${t(weatherNames.waves)} ?`,
    hPa != null && `${Math.round(hPa)} hPa`,
  ];
  return (
    <>
      <div className={kit.soft}>{momentText(shown, language)}</div>
      <b>{parts.filter(Boolean).join(' · ')}</b>
      {day?.unsure && <div>{t(tooltips.partOfDay)}</div>}
      <WeatherOrigins values={hours.flatMap(({ wind, sea, pressure }) => [wind, sea, pressure])} />
    </>
  );
}
