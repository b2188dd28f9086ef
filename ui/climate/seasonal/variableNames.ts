import type { Text } from '../../core/i18n/texts';
import { weatherNames } from '../../core/i18n/weatherNames';
import type { SeasonalVariable } from './seasonal';
import { seasonal } from './seasonalTexts';

/** Names of the variables, and of their negative and positive anomalies. */
export const VARIABLE_TEXTS: Readonly<
  Record<SeasonalVariable, { label: Text; description: Text; below: Text; above: Text }>
> = {
  wind: {
    label: weatherNames.wind,
    description: seasonal.windDesc,
    below: seasonal.calmer,
    above: seasonal.windier,
  },
  sst: { label: seasonal.sst, description: seasonal.sstDesc, below: seasonal.cooler, above: seasonal.warmer },
  mslp: {
    label: seasonal.mslp,
    description: seasonal.mslpDesc,
    below: seasonal.depression,
    above: seasonal.anticyclone,
  },
};
