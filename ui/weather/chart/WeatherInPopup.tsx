import { compass8 } from '../../../common/compass';
import { maxBy } from '../../../common/maxBy';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatLetters, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { beaufort, weatherNames } from '../../core/i18n/weatherNames';
import kit from '../../core/kit/kit.module.css';
import { useWaterSection } from '../../core/map/waterPopup';
import { hourShown, useShown } from '../../core/session/useShown';
import { getLoadedWeather } from '../at/getLoadedWeather';
import { useWeatherAt } from '../at/useWeatherAt';
import { WeatherOrigins } from '../at/WeatherOrigins';
import { weatherAt } from '../at/weatherAt';
import { placeWind } from '../place/placeWindTexts';

/** Adds the loaded weather to the popup of a click on the water. */
export function WeatherInPopup() {
  const t = useText();
  useWaterSection(5, (position) => {
    const { wind, sea } = weatherAt(getLoadedWeather(), position, hourShown(useShown.getState()));
    return wind || sea
      ? { title: t(weatherNames.wind), content: <WeatherThere position={position} /> }
      : null;
  });
  return null;
}

/** The weather at a position, at the hour that the chart shows, or at the windiest of the day. */
function WeatherThere({ position }: { position: LatLng }) {
  const t = useText();
  const language = useContentLanguage();
  const shown = useShown();
  const lookUp = useWeatherAt();
  const hours = Array.from({ length: shown.span === 'day' ? 24 : 0 }, (_, hour) => shown.at + hour * HOUR_MS);
  const timeMs = maxBy(hours, (hourMs) => lookUp(position, hourMs).wind?.value.speed) ?? hourShown(shown);
  const { wind, sea, pressure } = lookUp(position, timeMs);
  const from = (degrees: number) => formatLetters(compass8(degrees));
  const parts = [
    wind &&
      `${t(weatherNames.wind)} ${t(placeWind.cell, {
        speed: Math.round(wind.value.speed),
        from: from(wind.value.direction),
      })} (BF ${beaufort(wind.value.speed).force})`,
    wind?.value.gust != null && `${t(weatherNames.gusts)} ${Math.round(wind.value.gust)} kts`,
    sea && `${t(weatherNames.waves)} ${formatNumber(sea.value.height, 1)} m`,
    pressure && `${Math.round(pressure.value)} hPa`,
  ];
  return (
    <>
      <div className={kit.soft}>{dayAndClockText(timeMs, language)}</div>
      <b>{parts.filter(Boolean).join(' · ')}</b>
      <WeatherOrigins values={[wind, sea, pressure]} />
    </>
  );
}
