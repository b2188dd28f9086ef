import { CalendarClock } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { keepFree } from '../../core/kit/floating';
import { Tooltip } from '../../core/kit/Tooltip';
import { timeline as texts } from './texts';
import styles from './timeline.module.css';
import { pressTimeline, useModelTimeline } from './useModelTimeline';

/** Opens and closes the timeline. It stands alone, or at the end of the forecast's time. */
export function TimelineButton({ inLine }: { inLine?: boolean }) {
  const t = useText();
  return (
    <Tooltip content={t(texts.open)} position="top">
      <button
        type="button"
        className={`${styles.button} ${inLine ? styles.inLine : ''}`}
        aria-label={t(texts.buttonLabel)}
        aria-pressed={useModelTimeline((s) => s.isOpen)}
        onClick={pressTimeline}
        {...(inLine ? {} : keepFree)}
      >
        <CalendarClock size={22} aria-hidden />
      </button>
    </Tooltip>
  );
}
