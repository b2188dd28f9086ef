import type { Isobar } from './isobars';

export interface IsobarStyle {
  weight: number;
  opacity: number;
  dashArray?: string;
}

/** Line style of the isobar layer, which is drawn over other weather. */
export const isobarStyle = ({ isMajor }: Isobar): IsobarStyle =>
  isMajor ? { weight: 2.5, opacity: 0.85 } : { weight: 1.5, opacity: 0.5 };
