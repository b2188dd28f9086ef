import { create } from 'zustand';

/** The month on the sailor's own calendar, 1 to 12. */
export const monthAt = (time: number) => new Date(time).getMonth() + 1;

/** The month that the climate is shown for, 1 to 12. */
export const useMonth = create<{ month: number }>()(() => ({ month: monthAt(Date.now()) }));

export const setMonth = (month: number) => useMonth.setState({ month });
