import { Ruler } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { useEscape } from '../../core/kit/useEscape';
import { MapButton } from '../../core/map/MapButton';
import { MeasureLayer } from '../../core/map/MeasureLayer';
import { MeasurePanel } from '../../core/map/MeasurePanel';
import { map } from '../texts';
import { clearMeasured, endMeasuring, measure, pressMeasure, undoMeasured, useTools } from './useTools';

/** The chart's button "Measure". */
export function MeasureButton() {
  const t = useText();
  const isMeasuring = useTools((s) => s.isMeasuring);
  useEscape(isMeasuring, endMeasuring);
  return (
    <MapButton
      label={t(map.measure)}
      icon={Ruler}
      tooltip={t(map.measureHint)}
      on={isMeasuring}
      onPress={pressMeasure}
    />
  );
}

/** The content of the panel "Measure": the length of each leg. */
export function Measured() {
  const measured = useTools((s) => s.measured);
  return <MeasurePanel points={measured} onUndo={undoMeasured} onClear={clearMeasured} />;
}

/** The chart layer that draws the measured line. Each click on the chart adds a point to it. */
export function Measuring() {
  const { isMeasuring, measured } = useTools();
  return <MeasureLayer active={isMeasuring} points={measured} onAddPoint={measure} />;
}
