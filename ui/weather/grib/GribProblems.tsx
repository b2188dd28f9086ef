import { HOUR_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { fullDateText } from '../../core/i18n/times';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { useChartPlace } from '../../core/session/useChartPlace';
import { useShown } from '../../core/session/useShown';
import { weatherAt } from '../at/weatherAt';
import { boxText } from '../boxText';
import { useForecastView } from '../chart/useForecastView';
import { useChartIsEmpty } from '../chart/WeatherOnChart';
import { weather } from '../texts';
import { type GribFile, gribBounds, gribStepValidTimeMs } from './decode/gribFile';

/** The parameter that a file must have for each view. */
const NEEDED_FIELD = { wind: 'wind_u', pressure: 'pressure', waves: 'wave_height' };
const WEATHER_PART = { wind: 'wind', pressure: 'pressure', waves: 'sea' } as const;

interface GribProblemsProps {
  gribFile: GribFile;
  /** Leaves out the notice that part of the file could not be read. */
  brief?: boolean;
}

/** Says why the file in use leaves the chart empty, and when its forecast has ended. */
export function GribProblems({ gribFile, brief }: GribProblemsProps) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(HOUR_MS);
  const viewMode = useForecastView((s) => s.viewMode);
  const isEmpty = useChartIsEmpty();
  const centre = useChartPlace((s) => s.center);
  const shownMs = useShown((s) => s.at);
  const lastStep = gribFile.timeSteps.at(-1);
  if (!lastStep) return null;
  const endMs = gribStepValidTimeMs(lastStep);
  const hasPassed = endMs < now;
  const isBeyond = endMs < shownMs;
  const isMissing = !gribFile.parameters.includes(NEEDED_FIELD[viewMode]);
  const fileOnly = { file: gribFile, areas: [], points: [] };
  // The file has weather at the centre of the chart, but none of its nodes is in the visible part.
  const isBetweenPoints = isEmpty && weatherAt(fileOnly, centre, shownMs)[WEATHER_PART[viewMode]] !== null;
  return (
    <>
      {hasPassed && (
        <Notice signal="danger">{t(weather.ended, { date: fullDateText(endMs, language) })}</Notice>
      )}
      {gribFile.isIncomplete && !brief && <Notice signal="warn">{t(weather.incomplete)}</Notice>}
      {isMissing && <Notice signal="warn">{t(weather.notInFile, { what: t(weather[viewMode]) })}</Notice>}
      {isEmpty && !isMissing && !(hasPassed && isBeyond) && (
        <Notice signal="warn">
          {isBeyond
            ? t(weather.endsBefore, { date: fullDateText(endMs, language) })
            : isBetweenPoints
              ? t(weather.betweenPoints)
              : t(weather.notHere, { area: boxText(gribBounds(lastStep)) })}
        </Notice>
      )}
    </>
  );
}
