import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { keepFree, notifyMoveRef } from '../../core/kit/chartRoom';
import { Chip } from '../../core/kit/signals';
import { layers } from '../texts';
import { useTideTime } from '../tides/useTideHeights';

/** Label at the chart's lower edge: the time for which it shows tides and currents. */
export function StreamHour() {
  const t = useText();
  const timeMs = useTideTime();
  const time = dayAndClockText(timeMs, useContentLanguage());
  return (
    <div ref={notifyMoveRef} {...keepFree}>
      <Chip>{t(layers.hourShown, { time })}</Chip>
    </div>
  );
}
