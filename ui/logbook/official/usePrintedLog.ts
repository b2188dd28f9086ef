import { create } from 'zustand';
import type { OfficialLogSession } from './officialLog';

/** The davivu that is being printed. */
export const usePrintedLog = create<{ session: OfficialLogSession | null }>()(() => ({ session: null }));
