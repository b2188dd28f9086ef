import { useMemo } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import type { NavWarning } from './navWarning';
import { useNavWarnings } from './useNavWarnings';

/** 0 days are no limit. Nobody knows the age of a warning without a date, so it passes. */
export const isWithinWarningAge = ({ issuedAt }: NavWarning, days: number, now: number) =>
  days === 0 || issuedAt === null || issuedAt >= now - days * DAY_MS;

/** The warnings that pass the sailor's filters: by age, then by severity too. Chart and list show the same. */
export function useShownWarnings() {
  const { warnings, severityFilter, ageFilter } = useNavWarnings();
  const now = useNow(HOUR_MS);
  return useMemo(() => {
    const ageFiltered = warnings.filter((warning) => isWithinWarningAge(warning, ageFilter, now));
    const filtered = ageFiltered.filter(
      ({ severity }) => severityFilter === 'all' || severity === severityFilter,
    );
    return { ageFiltered, filtered };
  }, [warnings, severityFilter, ageFilter, now]);
}
