import { create } from 'zustand';
import type { Message } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import type { NavWarning, NavWarningSeverity, NavWarningSource } from './navWarning';

/** A source's list of warnings with its load state. */
export type SourceList =
  | { phase: 'loading' }
  | { phase: 'failed'; reason: Message }
  | {
      phase: 'ready';
      warnings: readonly NavWarning[];
      fetchedAt: number;
      /** Stale, at least in part: the last load failed or is slow. */
      isOld: boolean;
    };

interface NavWarnings {
  /** The list of each source that has an address in the configuration. */
  lists: Readonly<Partial<Record<NavWarningSource, SourceList>>>;
  /** The warnings of all sources without duplicates, the newest first. */
  warnings: readonly NavWarning[];
  /** Whether the sources cover the waters on the chart; null while the layer is off. */
  onChart: AnswerState | null;
  /** Lists are being loaded. */
  loading: boolean;
  severityFilter: 'all' | NavWarningSeverity;
  /** Greatest age in days; 0 for no limit. */
  ageFilter: number;
}

/** The navigational warnings in force, and the sailor's filters. */
export const useNavWarnings = create<NavWarnings>()(() => ({
  lists: {},
  warnings: [],
  onChart: null,
  loading: false,
  severityFilter: 'all',
  ageFilter: 0,
}));

export const setSeverityFilter = (severityFilter: NavWarnings['severityFilter']) =>
  useNavWarnings.setState({ severityFilter });
export const setAgeFilter = (ageFilter: number) => useNavWarnings.setState({ ageFilter });
