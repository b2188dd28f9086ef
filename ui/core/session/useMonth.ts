import { create } from 'zustand';

/** The month in this computer's time zone, 1 to 12. */
export const monthAt = (timeMs: number) => new Date(timeMs).getMonth() + 1;

/** The month whose climate is shown, 1 to 12. */
export const useMonth = create<{ month: number }>()(() => ({ month: monthAt(Date.now()) }));

export const setMonth = (month: number) => useMonth.setState({ month });
