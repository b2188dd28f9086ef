import { CalendarClock } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { keepFree } from '../../core/kit/chartRoom';
import { Tooltip } from '../../core/kit/Tooltip';
import { timeline as texts } from './texts';
import styles from './timeline.module.css';
import { toggleTimeline, useModelTimeline } from './useModelTimeline';

/** Opens and closes the timeline that compares weather models. With `inLine` the button is part of the time slider. */
export function TimelineButton({ inLine }: { inLine?: boolean }) {
  const t = useText();
  return (
    <Tooltip content={t(texts.open)} position="top">
      <button
        type="button"
        className={`${styles.button} ${inLine ? styles.inLine : ''}`}
        aria-label={t(texts.buttonLabel)}
        aria-pressed={useModelTimeline((s) => s.isOpen)}
        onClick={toggleTimeline}
        {...(inLine ? {} : keepFree)}
      >
        <CalendarClock size={22} aria-hidden />
      </button>
    </Tooltip>
  );
}
