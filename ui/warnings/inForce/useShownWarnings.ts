import { useMemo } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { useNow } from '../../core/kit/useNow';
import { isWithinWarningAge } from './navWarning';
import { useNavWarnings } from './useNavWarnings';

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
