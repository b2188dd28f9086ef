import { create } from 'zustand';
import { useAnswer } from '../../core/net/useAnswer';
import { forecastPicturePath, monthBefore, NEWEST_DAY_PATH, NewestSargassumDay } from './sargassum';

interface Sargassum {
  mode: 'satellite' | 'forecast';
  /** "2026-12-22"; null for the newest. */
  day: string | null;
  /** The month in which the forecast was made; null for the newest. */
  issue: string | null;
  /** Months that it looks ahead. */
  lead: number;
  /** This month's forecast isn't out yet. */
  isLate: boolean;
  /** The last picture of a forecast that has loaded or failed: only so it is known whether one exists. */
  settled: { path: string; isThere: boolean } | null;
}

/** What the sailor has chosen to see of the seaweed. It lasts as long as the window. */
export const useSargassum = create<Sargassum>()(() => ({
  mode: 'satellite',
  day: null,
  issue: null,
  lead: 1,
  isLate: false,
  settled: null,
}));

/** The newest day that the service has a picture of: that of yesterday is often missing. */
export const useNewestDay = () => useAnswer('sargassumIndex', NEWEST_DAY_PATH, NewestSargassumDay);

/** The forecast that is shown: its month, its picture, and whether that exists. */
export function shownForecast({ issue, isLate, lead, settled }: Sargassum, now: number) {
  const month = issue ?? monthBefore(now, isLate ? 1 : 0);
  const path = forecastPicturePath(month, lead);
  const state = settled?.path !== path ? 'loading' : settled.isThere ? 'there' : 'missing';
  return { month, path, state } as const;
}

export const chooseMode = (mode: Sargassum['mode']) => useSargassum.setState({ mode, isLate: false });
export const chooseForecast = (chosen: Partial<Pick<Sargassum, 'issue' | 'lead'>>) =>
  useSargassum.setState(chosen);

/** This month's forecast gives way to the one before; of another month there is none. */
export function settlePicture(path: string, isThere: boolean, now: number) {
  const { month } = shownForecast(useSargassum.getState(), now);
  const isEarly = !isThere && month === monthBefore(now, 0);
  useSargassum.setState({ settled: { path, isThere }, ...(isEarly && { isLate: true, issue: null }) });
}
