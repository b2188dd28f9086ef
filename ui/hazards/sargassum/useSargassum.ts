import { create } from 'zustand';
import { useAnswer } from '../../core/net/useAnswer';
import { forecastPicturePath, monthBefore, NEWEST_DAY_PATH, NewestSargassumDay } from './sargassum';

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
  /** The last forecast picture that has loaded or failed. There is no other way to learn whether one exists. */
  lastPicture: { path: string; isThere: boolean } | null;
}

/** What was chosen in the sargassum panel. Not stored. */
export const useSargassum = create<Sargassum>()(() => ({
  mode: 'satellite',
  day: null,
  issue: null,
  lead: 1,
  isLate: false,
  lastPicture: null,
}));

/** The newest day with a picture. Yesterday's is often missing. */
export const useNewestDay = () => useAnswer('sargassumIndex', NEWEST_DAY_PATH, NewestSargassumDay);

/** The forecast to show: its month of issue, the path of its picture, and whether that exists. */
export function shownForecast({ issue, isLate, lead, lastPicture }: Sargassum, now: number) {
  const month = issue ?? monthBefore(now, isLate ? 1 : 0);
  const path = forecastPicturePath(month, lead);
  const state = lastPicture?.path !== path ? 'loading' : lastPicture.isThere ? 'there' : 'missing';
  return { month, path, state } as const;
}

export const chooseMode = (mode: Sargassum['mode']) => useSargassum.setState({ mode, isLate: false });
export const chooseForecast = (chosen: Partial<Pick<Sargassum, 'issue' | 'lead'>>) =>
  useSargassum.setState(chosen);

/** Records whether a picture has loaded. When this month's forecast is missing, last month's is shown instead. */
export function settlePicture(path: string, isThere: boolean, now: number) {
  const { month } = shownForecast(useSargassum.getState(), now);
  const isUnpublished = !isThere && month === monthBefore(now, 0);
  useSargassum.setState({
    lastPicture: { path, isThere },
    ...(isUnpublished && { isLate: true, issue: null }),
  });
}
