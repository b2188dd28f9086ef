import { Columns2, Copy } from 'lucide-react';
import { useMemo } from 'react';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { Panel } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { useShown } from '../../core/session/useShown';
import { shownArea, useForecastAreas } from '../areas/useForecastAreas';
import { useForecastView } from '../chart/useForecastView';
import { momentsToShow, TimeRuler } from '../ForecastTimeSlider';
import { useGribStack } from '../grib/files/useGribStack';
import { dayAndClockText, dayText } from '../times';
import { ViewChoice } from '../ViewChoice';
import styles from './split.module.css';
import { split as texts } from './texts';
import { useComparedView } from './useComparedView';

/** What the second chart shows, and when. */
export function SplitViewToolbar() {
  const t = useText();
  const language = useContentLanguage();
  const view = useComparedView();
  const { steps, today, at: mainAt, span: mainSpan } = useShown();
  const mainMode = useForecastView((s) => s.viewMode);
  const timesMs = useMemo(() => momentsToShow(steps, today), [steps, today]);
  const hasWeather = useForecastAreas((s) => shownArea(s) !== null);
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const isSame = view.viewMode === mainMode && view.at === mainAt && view.span === mainSpan;
  const text = view.span === 'day' ? dayText(view.at, language) : `${dayAndClockText(view.at, language)} UTC`;
  return (
    <Panel
      folds
      icon={Columns2}
      title={t(texts.secondaryView)}
      note={
        <IconButton icon={Copy} label={t(texts.copyFromPrimary)} disabled={isSame} onClick={view.copyMain} />
      }
      width={330}
      at={{ x: -10, y: -60 }}
    >
      <ViewChoice view={view} />
      <div className={styles.ruler}>
        <b>{text}</b>
        <TimeRuler
          timesMs={timesMs}
          today={today}
          index={Math.max(0, timesMs.indexOf(view.at))}
          text={text}
          onSelect={(index) => view.showTime(timesMs[index] ?? view.at)}
        />
      </div>
      {!hasWeather && !hasFile && view.viewMode !== 'pressure' && <Empty>{t(texts.noWeather)}</Empty>}
    </Panel>
  );
}
