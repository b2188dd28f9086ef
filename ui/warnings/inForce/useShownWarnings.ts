import { useMemo } from 'react';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import type { NavWarning } from './navWarning';
import { useNavWarnings } from './useNavWarnings';

/**
 * Whether a warning passes the age filter, in days; 0 is no limit. One without a date always passes: its age isn't
 * known.
 */
export const isWithinWarningAge = ({ issuedAt }: NavWarning, days: number, now: number) =>
  days === 0 || issuedAt === null || issuedAt >= now - days * DAY_MS;

/** The warnings that pass the age filter, and those that pass all filters. Chart and list both show the latter. */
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
