import { utcMs } from '../../../common/utcTime';
import { checkRouteDanger } from '../../ahead/danger/routeDanger';
import { reasonsText } from '../../ahead/danger/watchTexts';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import type { FoundPassage } from '../../core/kit/createConversation';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePassageInput } from '../../routing/passage/activePassageInput';
import type { Passage } from '../../routing/passage/simulatePassage';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { useCycloneAdvisories } from '../../weather/cyclones/cycloneAdvisories';
import { chat } from '../agentTexts';

const MAX_DAYS = 3;

/**
 * The next days with dangerous weather on the active route, also where the boat isn't then: her verdict alone would be a GO. Nothing if none
 * is known, which doesn't mean that none comes.
 */
export async function badWeatherAhead(
  passage: Passage,
  language: ContentLanguage,
  signal: AbortSignal,
): Promise<FoundPassage[]> {
  const nowMs = Date.now();
  const onHand = activePassageInput(nowMs)?.onHand;
  if (!onHand) return [];
  const waypoints = activePassage(useUserRoutes.getState())?.waypoints ?? [];
  const limits = useAlertThresholds.getState().thresholds;
  const cyclones = useCycloneAdvisories.getState();
  const { alerts } = await checkRouteDanger({ passage, waypoints, onHand, limits, cyclones, nowMs }, signal);
  const t = textsIn(language);
  const lines = alerts
    .filter(({ severity }) => severity === 'danger')
    .sort((a, b) => a.timeMs - b.timeMs)
    .filter(({ day }, i, all) => all.findIndex((alert) => alert.day === day) === i)
    .slice(0, MAX_DAYS)
    .map(
      (alert) =>
        `${dayText(utcMs(`${alert.day}T00:00`), language)}, ${alert.waypointName}: ${reasonsText(alert, t)}`,
    );
  return lines.length > 0 ? [{ section: t(chat.badWeatherAhead), text: lines.join('\n') }] : [];
}
