import { create } from 'zustand';
import type { OfficialLogSession } from './officialLog';

interface PrintedLog {
  /** The davivu that is being printed. */
  session: OfficialLogSession | null;
  /** How often something was: the same one can be printed again. */
  count: number;
}

export const usePrintedLog = create<PrintedLog>()(() => ({ session: null, count: 0 }));

export const printOfficialLog = (session: OfficialLogSession) =>
  usePrintedLog.setState(({ count }) => ({ session, count: count + 1 }));

export const endPrinting = () => usePrintedLog.setState({ session: null });
