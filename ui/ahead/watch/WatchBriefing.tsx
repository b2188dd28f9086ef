import { utcDate } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useJudgedPassage } from '../../routing/passage/useJudgedPassage';
import { isAsCareful } from '../../routing/words/verdictInWords';
import { useAlertThresholds } from '../../weather/alertThresholds';
import type { RouteFindings } from '../danger/useRouteWatch';
import { predictive } from './predictiveTexts';
import { weatherWatchRequest } from './weatherWatchRequest';

/**
 * The language model's summary of what the watch over the route's weather has found. Requested automatically when there are
 * alerts.
 */
export function WatchBriefing({ findings }: { findings: RouteFindings }) {
  const t = useText();
  const language = useContentLanguage();
  const judged = useJudgedPassage();
  const waypoints = useUserRoutes((s) => activePassage(s)?.waypoints);
  const limits = useAlertThresholds((s) => s.thresholds);
  if (!judged || !waypoints) return null;
  const alerts = [...findings.alerts, ...findings.changes, ...findings.predictiveAlerts];
  // A new text is requested when any of these changes.
  const positions = waypoints.map(({ lat, lng }) => `${lat.toFixed(2)},${lng.toFixed(2)}`);
  const alertDays = alerts.map(({ severity, timeMs }) => `${severity} ${utcDate(timeMs)}`);
  const id = ['watch', ...positions, judged.verdict, ...new Set(alertDays), language].join(' ');
  return (
    <AiAnalysis
      id={id}
      title={t(predictive.generateAi)}
      request={() => weatherWatchRequest({ findings, judged, waypoints, limits, language })}
      accepts={(reply, isWhole) => isAsCareful(reply, judged.verdict, isWhole)}
      highlightsVerdicts={judged.verdict === 'GO'}
      isAutomatic={alerts.length > 0}
    />
  );
}
