import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { departures } from '../texts';
import { forecastCoverage } from './forecastCoverageTexts';
import { FORECAST_MS } from './forecastOnTheWay';
import { gapsText } from './gapsText';
import { hasOldWeather } from './judgedPassage';
import type { Passage } from './simulatePassage';

/** Says how much of a passage the forecast covers, and whether the forecast is too old. */
export function ForecastCoverage({ passage, hasFailed }: { passage: Passage; hasFailed: boolean }) {
  const t = useText();
  const language = useContentLanguage();
  const isEmpty = passage.moments.every(({ weather }) => !weather.wind && !weather.sea);
  const now = useNow(HOUR_MS);
  const isTooEarly = passage.departureMs > now + FORECAST_MS;
  const isOld = hasOldWeather(passage, now);
  const gaps = gapsText(passage, language);
  if (gaps.length === 0 && !isOld) return <p className={kit.soft}>{t(forecastCoverage.knownAllTheWay)}</p>;
  return (
    <Notice signal="warn" title={isEmpty && t(forecastCoverage.noData)}>
      {!isEmpty && gaps.map((gap) => <div key={gap}>{gap}</div>)}
      {isOld && <div>{t(departures.oldWeather)}</div>}
      {isTooEarly && t(forecastCoverage.tooEarly, { days: FORECAST_MS / DAY_MS })}
      {hasFailed && t(forecastCoverage.fetchFailed)}
    </Notice>
  );
}
