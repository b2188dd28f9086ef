import type { AnswerState } from '../../core/net/answer';

interface Inputs {
  /** Load states of the forecasts. */
  wind: AnswerState['phase'];
  current: AnswerState['phase'];
  /** Number of tide races with a known stream. */
  races: number;
  /** Whether some places have a current, but no wind. */
  hasWindless: boolean;
  /** Whether some tide races have no known stream. */
  hasUnknown: boolean;
}

/** What is missing to judge the whole view. It is reported, as a chart without marks would look like a calm sea. */
export function missingForJudgement({ wind, current, races, hasWindless, hasUnknown }: Inputs) {
  if (wind === 'loading' || current === 'loading') return null;
  if (wind === 'nothing') return 'noWind';
  if (current === 'nothing') return races > 0 ? 'racesOnly' : 'noCurrent';
  if (hasWindless && wind === 'ready') return 'partly';
  return hasUnknown ? 'noRaces' : null;
}
