import { Columns2, Copy } from 'lucide-react';
import { useMemo } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { useChartRoom } from '../../core/kit/floating';
import { IconButton } from '../../core/kit/IconButton';
import { Panel } from '../../core/kit/Panel';
import { setOverlay } from '../../core/session/overlays';
import { useShown } from '../../core/session/useShown';
import { useForecastView } from '../chart/useForecastView';
import { momentsToShow, TimeRuler } from '../ForecastTimeSlider';
import { dayAndClockText, dayText } from '../times';
import { ViewChoice } from '../ViewChoice';
import styles from './split.module.css';
import { split as texts } from './texts';
import { useComparedView } from './useComparedView';

const WIDTH_PX = 330;

/** What the second chart shows, and when. The main chart has the other share of the width. */
export function SplitViewToolbar({ mainShare }: { mainShare: number }) {
  const t = useText();
  const language = useContentLanguage();
  const view = useComparedView();
  const { steps, today, at: mainAt, span: mainSpan } = useShown();
  const mainMode = useForecastView((s) => s.viewMode);
  const timesMs = useMemo(() => momentsToShow(steps, today), [steps, today]);
  // It would cover the second chart, for which it is there.
  const isNarrow = useChartRoom(({ room }) => room !== null && room.clientWidth < 2 * WIDTH_PX);
  const isSame = view.viewMode === mainMode && view.at === mainAt && view.span === mainSpan;
  const text = view.span === 'day' ? dayText(view.at, language) : dayAndClockText(view.at, language);
  return (
    <Panel
      startsFolded={isNarrow}
      icon={Columns2}
      title={t(texts.secondaryView)}
      note={
        <IconButton icon={Copy} label={t(texts.copyFromPrimary)} disabled={isSame} onClick={view.copyMain} />
      }
      width={WIDTH_PX}
      leavesLeft={mainShare}
      onClose={() => setOverlay('showSplitScreen', false)}
      at={{ x: -10, y: -60 }}
    >
      <ViewChoice view={view} />
      <div className={styles.ruler}>
        <b>{text}</b>
        <TimeRuler
          timesMs={timesMs}
          index={Math.max(0, timesMs.indexOf(view.at))}
          text={text}
          onSelect={(index) => view.showTime(timesMs[index] ?? view.at)}
        />
      </div>
    </Panel>
  );
}
