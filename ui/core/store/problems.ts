import { create } from 'zustand';
import type { Text, Values } from '../i18n/texts';

/** A message in a strip across the window, mostly about a failure. Stays until the sailor closes it or it is solved. */
export interface Problem {
  id: string;
  /** "warn" by default. */
  signal?: 'good';
  text: Text;
  values?: Values;
  /** A button that helps, such as "Try again". */
  action?: { label: Text; run: () => void };
  /** Runs when the sailor closes the message instead. */
  onClose?: () => void;
}

interface ProblemsStore {
  problems: Problem[];
  report(problem: Problem): void;
  /** Removes a problem that the sailor has closed or that is solved. */
  putAway(id: string): void;
}

/**
 * The problems that are shown now. A new one with the same id replaces the earlier one, so that a repeated failure shows once.
 */
export const useProblems = create<ProblemsStore>()((set) => ({
  problems: [],
  report: (problem) =>
    set((s) => ({ problems: [...s.problems.filter((p) => p.id !== problem.id), problem] })),
  putAway: (id) => set((s) => ({ problems: s.problems.filter((p) => p.id !== id) })),
}));

export const reportProblem = (problem: Problem) => useProblems.getState().report(problem);
