import { useMemo } from 'react';
import { useChartObjects, useObjects } from '../../charts/objects/useChartObjects';
import type { Text } from '../../core/i18n/texts';
import { coastalApproach as texts } from '../courseTexts';
import { type CoastalApproachPlan, planCoastalApproach } from './planCoastalApproach';
import { useCoastalApproach } from './useCoastalApproach';

/** The plan for the chosen place, and why marks are missing. */
export function useApproachPlan(): { plan: CoastalApproachPlan | null; lack: Text | null } {
  const target = useCoastalApproach((s) => s.target);
  const records = useObjects('seamarks');
  const isRead = useChartObjects((s) => s.objects.seamarks !== undefined);
  const hasUnread = useChartObjects((s) => s.unread.length > 0);
  return useMemo(() => {
    const plan = target && planCoastalApproach(records, target, target.radiusNm);
    const lack = hasUnread
      ? texts.unread
      : !isRead
        ? null
        : records.length === 0
          ? texts.noCharts
          : plan?.amers.length === 0
            ? texts.noMarks
            : null;
    return { plan, lack };
  }, [target, records, isRead, hasUnread]);
}
