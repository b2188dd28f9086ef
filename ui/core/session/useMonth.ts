import { create } from 'zustand';

/** The month that the climate is shown for, 1 to 12. */
export const useMonth = create<{ month: number }>()(() => ({ month: new Date().getMonth() + 1 }));

export const setMonth = (month: number) => useMonth.setState({ month });
