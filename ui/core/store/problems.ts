import { create } from 'zustand';
import type { Text, Values } from '../i18n/texts';

/** Something that failed behind the sailor's back, kept in sight until it is put away. */
export interface Problem {
  id: string;
  text: Text;
  values?: Values;
  /** The way out, where there is one. */
  action?: { label: Text; run: () => void };
}

interface ProblemsStore {
  problems: Problem[];
  report(problem: Problem): void;
  putAway(id: string): void;
}

/** The same id replaces an earlier problem, so that a repeated failure shows once. */
export const useProblems = create<ProblemsStore>()((set) => ({
  problems: [],
  report: (problem) =>
    set((s) => ({ problems: [...s.problems.filter((p) => p.id !== problem.id), problem] })),
  putAway: (id) => set((s) => ({ problems: s.problems.filter((p) => p.id !== id) })),
}));

export const reportProblem = (problem: Problem) => useProblems.getState().report(problem);
