import { create } from 'zustand';
import type { OfficialLogSession } from './officialLog';

interface PrintState {
  /** The voyage that is being printed. */
  session: OfficialLogSession | null;
  /** Number of prints so far, so that the same voyage can be printed again. */
  count: number;
}

/** The voyage that the `<PrintedLog>` view prints. */
export const usePrintedLog = create<PrintState>()(() => ({ session: null, count: 0 }));

export const printOfficialLog = (session: OfficialLogSession) =>
  usePrintedLog.setState(({ count }) => ({ session, count: count + 1 }));

export const endPrinting = () => usePrintedLog.setState({ session: null });
