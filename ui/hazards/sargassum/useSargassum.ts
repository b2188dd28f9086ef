import { create } from 'zustand';
import { useAnswer } from '../../core/net/useAnswer';
import { monthBefore, NEWEST_DAY_PATH, NewestSargassumDay } from './sargassum';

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
  /** Whether the picture of the forecast exists is known when it has loaded. */
  picture: 'loading' | 'there' | 'missing';
}

/** What the sailor has chosen to see of the seaweed. It lasts as long as the window. */
export const useSargassum = create<Sargassum>()(() => ({
  mode: 'satellite',
  day: null,
  issue: null,
  lead: 1,
  isLate: false,
  picture: 'loading',
}));

/** The newest day that the service has a picture of: that of yesterday is often missing. */
export const useNewestDay = () => useAnswer('sargassumIndex', NEWEST_DAY_PATH, NewestSargassumDay);

/** The month whose forecast is shown. */
export const issueShown = ({ issue, isLate }: Pick<Sargassum, 'issue' | 'isLate'>, now: number) =>
  issue ?? monthBefore(now, isLate ? 1 : 0);

export const chooseMode = (mode: Sargassum['mode']) =>
  useSargassum.setState({ mode, isLate: false, picture: 'loading' });
export const chooseForecast = (chosen: Partial<Pick<Sargassum, 'issue' | 'lead'>>) =>
  useSargassum.setState({ ...chosen, picture: 'loading' });

/** This month's forecast gives way to the one before; of another month there is none. */
export function pictureFailed(now: number) {
  const { issue, isLate } = useSargassum.getState();
  const isThisMonth = issueShown({ issue, isLate }, now) === monthBefore(now, 0);
  if (isThisMonth) useSargassum.setState({ isLate: true, issue: null, picture: 'loading' });
  else useSargassum.setState({ picture: 'missing' });
}
