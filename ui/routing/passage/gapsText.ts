import { HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { forecastCoverage } from './forecastCoverageTexts';
import type { Passage } from './simulatePassage';

const GAPS = {
  wind: { all: forecastCoverage.noWind, part: forecastCoverage.windUnknown },
  sea: { all: forecastCoverage.noSea, part: forecastCoverage.seaUnknown },
};

/** The time without known wind, or without known waves, on a passage. */
export interface WeatherGaps {
  /** Total of all gaps. */
  hours: number;
  /** When the first gap begins. */
  fromMs: number;
}

/** Adds up the hours with unknown wind, or with unknown waves. Null if they are known all the way. */
export function unknownOnTheWay({ moments }: Passage, part: 'wind' | 'sea'): WeatherGaps | null {
  const first = moments.find(({ weather }) => !weather[part]);
  if (!first) return null;
  const unknownMs = moments.reduce((sum, { weather, timeMs }, i) => {
    return weather[part] ? sum : sum + (moments[i + 1]?.timeMs ?? timeMs) - timeMs;
  }, 0);
  return { hours: unknownMs / HOUR_MS, fromMs: first.timeMs };
}

/** Texts on how long wind and waves are unknown; empty if both are known all the way. */
export function gapsText(passage: Passage, language: ContentLanguage): string[] {
  return (['wind', 'sea'] as const).flatMap((part) => {
    const unknown = unknownOnTheWay(passage, part);
    if (!unknown) return [];
    const isAll = unknown.hours * HOUR_MS >= passage.arrivalMs - passage.departureMs;
    const from = dayAndClockText(unknown.fromMs, language);
    const values = { hours: formatDaysHoursMinutes(unknown.hours), from };
    return [textsIn(language)(GAPS[part][isAll ? 'all' : 'part'], values)];
  });
}
