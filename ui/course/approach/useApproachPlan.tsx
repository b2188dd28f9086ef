import { useMemo } from 'react';
import { useChartObjects, useObjects } from '../../charts/objects/useChartObjects';
import type { Text } from '../../core/i18n/texts';
import { coastalApproach as texts } from '../courseTexts';
import { type CoastalApproachPlan, planCoastalApproach } from './planCoastalApproach';
import { useCoastalApproach } from './useCoastalApproach';

/** The plan for the approach to the chosen position, and the reason if the plan may lack landmarks and seamarks. */
export function useApproachPlan(): { plan: CoastalApproachPlan | null; missingMarksReason: Text | null } {
  const target = useCoastalApproach((s) => s.target);
  const records = useObjects('seamarks');
  const isLoaded = useChartObjects((s) => s.objects.seamarks !== undefined);
  const hasUnreadable = useChartObjects((s) => s.unread.length > 0);
  return useMemo(() => {
    const plan = target && planCoastalApproach(records, target, target.radiusNm);
    const findReason = () => {
      if (hasUnreadable) return texts.unread;
      if (!isLoaded) return null;
      if (records.length === 0) return texts.noCharts;
      return plan?.amers.length === 0 ? texts.noMarks : null; // "amers" is French for landmarks
    };
    return { plan, missingMarksReason: findReason() };
  }, [target, records, isLoaded, hasUnreadable]);
}
