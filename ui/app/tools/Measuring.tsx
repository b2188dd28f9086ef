import { Ruler } from 'lucide-react';
import { useEffect } from 'react';
import { useText } from '../../core/i18n/texts';
import { MapButton } from '../../core/map/MapButton';
import { MeasureLayer } from '../../core/map/MeasureLayer';
import { MeasurePanel } from '../../core/map/MeasurePanel';
import { map } from '../texts';
import { clearMeasured, endMeasuring, measure, toggleMeasuring, undoMeasured, useTools } from './useTools';

export function MeasureButton() {
  const t = useText();
  const { isMeasuring, measured, goToIsOpen } = useTools();
  useEffect(() => {
    if (!isMeasuring) return;
    const onKey = ({ key, target }: KeyboardEvent) => {
      const isTyping = target instanceof HTMLInputElement; // there Escape ends the typing
      if (key === 'Escape' && !isTyping) endMeasuring();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, [isMeasuring]);
  return (
    <MapButton
      label={t(map.measure)}
      icon={Ruler}
      tooltip={t(map.measureHint)}
      on={isMeasuring}
      onPress={toggleMeasuring}
    >
      {!goToIsOpen && (
        <MeasurePanel
          points={measured}
          onUndo={undoMeasured}
          onClear={clearMeasured}
          onClose={endMeasuring}
        />
      )}
    </MapButton>
  );
}

export function Measuring() {
  const { isMeasuring, measured } = useTools();
  return <MeasureLayer active={isMeasuring} points={measured} onAddPoint={measure} />;
}
