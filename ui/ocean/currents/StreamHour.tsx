import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { Chip } from '../../core/kit/signals';
import { layers } from '../texts';
import { useTideTime } from '../tides/useTideHeights';

/** Label at the chart's lower edge: the time for which it shows tides and currents. */
export function StreamHour() {
  const t = useText();
  const timeMs = useTideTime();
  const time = dayAndClockText(timeMs, useContentLanguage());
  return <Chip>{t(layers.hourShown, { time })}</Chip>;
}
