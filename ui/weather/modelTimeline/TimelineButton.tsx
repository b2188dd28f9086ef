import { CalendarClock } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { keepFree } from '../../core/kit/floating';
import { Tooltip } from '../../core/kit/Tooltip';
import { timeline as texts } from './texts';
import styles from './timeline.module.css';
import { openTimeline } from './useModelTimeline';

/** Opens the timeline, which closes itself. */
export function TimelineButton() {
  const t = useText();
  return (
    <Tooltip content={t(texts.open)} position="top">
      <button
        type="button"
        className={styles.button}
        aria-label={t(texts.buttonLabel)}
        onClick={openTimeline}
        {...keepFree}
      >
        <CalendarClock size={22} aria-hidden />
      </button>
    </Tooltip>
  );
}
