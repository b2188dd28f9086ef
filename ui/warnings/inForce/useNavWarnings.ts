import { create } from 'zustand';
import type { Message } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import type { NavWarning, NavWarningSeverity, NavWarningSource } from './navWarning';

/** What is known of a source's list. */
export type SourceNews =
  | { phase: 'loading' }
  | { phase: 'failed'; reason: Message }
  | {
      phase: 'ready';
      warnings: readonly NavWarning[];
      fetchedAt: number;
      /** No newer one could be had, or only a part of it. */
      isOld: boolean;
    };

interface NavWarnings {
  /** Of each source that has an address. */
  news: Readonly<Partial<Record<NavWarningSource, SourceNews>>>;
  /** From all sources, without doubles, the newest first. */
  warnings: readonly NavWarning[];
  /** What is known of the waters on the chart; null while the layer is off. */
  onChart: AnswerState | null;
  /** A new list is being asked for. */
  loading: boolean;
  severityFilter: 'all' | NavWarningSeverity;
  /** Days; 0 is no limit. */
  ageFilter: number;
}

/** The navigational warnings in force, and what of them the sailor wants to see. */
export const useNavWarnings = create<NavWarnings>()(() => ({
  news: {},
  warnings: [],
  onChart: null,
  loading: false,
  severityFilter: 'all',
  ageFilter: 0,
}));

export const setSeverityFilter = (severityFilter: NavWarnings['severityFilter']) =>
  useNavWarnings.setState({ severityFilter });
export const setAgeFilter = (ageFilter: number) => useNavWarnings.setState({ ageFilter });
