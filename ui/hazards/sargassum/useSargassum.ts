import { create } from 'zustand';
import { useAnswer } from '../../core/net/useAnswer';
import { forecastImagePath, monthBefore, NEWEST_DAY_PATH, NewestSargassumDay } from './sargassum';

interface Sargassum {
  mode: 'satellite' | 'forecast';
  /** "2026-12-22"; null for the newest. */
  day: string | null;
  /** Month of issue of the forecast; null for the newest. */
  issue: string | null;
  /** Months that the forecast looks ahead. */
  lead: number;
  /** Whether this month's forecast isn't published yet. */
  isLate: boolean;
  /** The last forecast image that has loaded or failed. There is no other way to learn whether one exists. */
  lastImage: { path: string; isThere: boolean } | null;
}

/** What was chosen in the sargassum panel. Not stored. */
export const useSargassum = create<Sargassum>()(() => ({
  mode: 'satellite',
  day: null,
  issue: null,
  lead: 1,
  isLate: false,
  lastImage: null,
}));

/** The newest day with an image. Yesterday's is often missing. */
export const useNewestDay = () => useAnswer('sargassumIndex', NEWEST_DAY_PATH, NewestSargassumDay);

/** The forecast to show: its month of issue, the path of its image, and whether that exists. */
export function shownForecast({ issue, isLate, lead, lastImage }: Sargassum, now: number) {
  const month = issue ?? monthBefore(now, isLate ? 1 : 0);
  const path = forecastImagePath(month, lead);
  const state = lastImage?.path !== path ? 'loading' : lastImage.isThere ? 'loaded' : 'missing';
  return { month, path, state } as const;
}

export const chooseMode = (mode: Sargassum['mode']) => useSargassum.setState({ mode, isLate: false });
export const chooseForecast = (chosen: Partial<Pick<Sargassum, 'issue' | 'lead'>>) =>
  useSargassum.setState(chosen);

/** Records whether an image has loaded. When this month's forecast is missing, last month's is shown instead. */
export function recordImageLoad(path: string, isThere: boolean, now: number) {
  const { month } = shownForecast(useSargassum.getState(), now);
  const isUnpublished = !isThere && month === monthBefore(now, 0);
  useSargassum.setState({
    lastImage: { path, isThere },
    ...(isUnpublished && { isLate: true, issue: null }),
  });
}
