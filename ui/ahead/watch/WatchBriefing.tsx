import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useJudgedPassage } from '../../routing/passage/useJudgedPassage';
import { isAsCareful } from '../../routing/words/verdictInWords';
import { useAlertThresholds } from '../../weather/alertThresholds';
import type { RouteFindings } from '../danger/useRouteWatch';
import { predictive } from './predictiveTexts';
import { weatherWatchRequest } from './watchBriefing';

/** The language model tells in words what the watch has found. It begins by itself when that is an alert. */
export function WatchBriefing({ findings }: { findings: RouteFindings }) {
  const t = useText();
  const language = useContentLanguage();
  const judged = useJudgedPassage();
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints);
  const limits = useAlertThresholds((s) => s.thresholds);
  if (!judged || !waypoints) return null;
  const alerts = [...findings.alerts, ...findings.changes, ...findings.predictiveAlerts];
  const way = waypoints.map(({ lat, lng }) => `${lat.toFixed(2)},${lng.toFixed(2)}`);
  const storms = alerts.map(
    ({ severity, timeMs }) => `${severity} ${new Date(timeMs).toISOString().slice(0, 10)}`,
  );
  return (
    <AiAnalysis
      id={['watch', ...way, judged.verdict, ...new Set(storms), language].join(' ')}
      title={t(predictive.generateAi)}
      request={() => weatherWatchRequest({ findings, judged, waypoints, limits, language })}
      accepts={(words, isWhole) => isAsCareful(words, judged.verdict, isWhole)}
      hasVerdicts={judged.verdict === 'GO'}
      isAutomatic={alerts.length > 0}
    />
  );
}
