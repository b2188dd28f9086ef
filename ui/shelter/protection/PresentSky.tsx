/*
 * Joins the present sky, air and water temperature at a place into one line, from two separate
 * requests that can succeed or fail independently.
 */
import type { LatLng } from '../../../common/sphere';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { useAnswer } from '../../core/net/useAnswer';
import { weatherCodeInfo } from '../../weather/weatherCodeInfo';
import { PresentWeather, skyPath, waterPath } from './presentWeather';
import { protection as texts } from './protectionTexts';

/** The present sky, air and water at a place: "Overcast · air 14 °C · water 13 °C". Draws nothing of what isn't known. */
export function PresentSky({ place }: { place: LatLng }) {
  const t = useText();
  const sky = useAnswer('openMeteo', skyPath(place), PresentWeather);
  const sea = useAnswer('openMeteoMarine', waterPath(place), PresentWeather);
  // An answer marked old counts as unknown, so that past weather isn't shown as the present.
  const { weatherCode, airC } = sky.phase === 'ready' && !sky.isOld ? sky.value : NOTHING;
  const { waterC } = sea.phase === 'ready' && !sea.isOld ? sea.value : NOTHING;
  const words = weatherCode === null ? null : weatherCodeInfo(weatherCode);
  // Temperatures are compared with null because 0 °C is a valid value that a plain truth test
  // would drop.
  const parts = [
    words && t(words),
    airC !== null && t(texts.air, { temperature: formatWithUnit(airC, '°C', 0) }),
    waterC !== null && t(texts.water, { temperature: formatWithUnit(waterC, '°C', 0) }),
  ].filter(Boolean);
  // With no parts this returns false, which React draws as nothing.
  return parts.length > 0 && <div>{parts.join(' · ')}</div>;
}

const NOTHING = { weatherCode: null, airC: null, waterC: null };
