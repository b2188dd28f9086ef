/*
 * Lets the sailor choose what the second chart shows: the kind of weather, and a time on a ruler.
 * It reads and changes the view of `useComparedView`, which the split screen draws, and takes the
 * ruler's times from the main chart's session. A button copies the main chart's choice.
 */
import { Copy } from 'lucide-react';
import { useMemo } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { momentsToShow, useShown } from '../../core/session/useShown';
import { useForecastView } from '../chart/useForecastView';
import { TimeRuler } from '../ForecastTimeSlider';
import { momentText } from '../momentText';
import { ViewChoice } from '../ViewChoice';
import styles from './split.module.css';
import { split as texts } from './texts';
import { useComparedView } from './useComparedView';

/** Panel to choose the weather and time of the second chart. */
export function SplitViewToolbar() {
  const t = useText();
  const language = useContentLanguage();
  const view = useComparedView();
  const { steps, today, passage, at: mainAt, span: mainSpan } = useShown();
  const mainMode = useForecastView((s) => s.viewMode);
  // Depends on the three fields it uses, so moving the main chart's time alone doesn't rebuild the
  // list.
  const timesMs = useMemo(() => momentsToShow({ steps, today, passage }), [steps, today, passage]);
  // Turns the copy button off while mode, time and span match the main chart's.
  const isSame = view.viewMode === mainMode && view.at === mainAt && view.span === mainSpan;
  const text = momentText(view, language);
  // A time that isn't on the ruler has index -1, which becomes the first position. An index
  // without a time keeps the present one.
  return (
    <>
      <ViewChoice view={view} />
      <div className={styles.ruler}>
        <div className={styles.time}>
          <b>{text}</b>
          <IconButton
            icon={Copy}
            label={t(texts.copyFromPrimary)}
            disabled={isSame}
            onClick={view.copyMain}
          />
        </div>
        <TimeRuler
          timesMs={timesMs}
          index={Math.max(0, timesMs.indexOf(view.at))}
          text={text}
          onSelect={(index) => view.showTime(timesMs[index] ?? view.at)}
        />
      </div>
    </>
  );
}
