import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { Chip } from '../../core/kit/signals';
import { layers } from '../texts';
import { useTideTime } from '../tides/useTideHeights';

/** For which hour the streams on the chart are. */
export function StreamHour() {
  const t = useText();
  const at = useTideTime();
  const time = dayAndClockText(at, useContentLanguage());
  return <Chip>{t(layers.hourShown, { time })}</Chip>;
}
