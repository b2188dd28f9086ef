/*
 * Offers the buttons for going to a coordinate and for measuring, each wrapped around its panel.
 * Whether a panel is open, and the measured points, live in the app store and change through
 * actions. The two buttons meet there: the measuring panel gives way while the other one is open.
 */
import { Locate, Ruler } from 'lucide-react';
import { useEffect } from 'react';
import { useText } from '../core/i18n/texts';
import { keepFree } from '../core/kit/floating';
import { GoToCoordinatePanel } from '../core/map/GoToCoordinatePanel';
import { MapButton } from '../core/map/MapButton';
import { MeasurePanel } from '../core/map/MeasurePanel';
import { showPlace } from '../core/session/useFlyTo';
import * as actions from './actions';
import { PanelsAt } from './Registered';
import styles from './shell.module.css';
import { useApp } from './state';
import { map } from './texts';

/** The large buttons at the chart's right edge, each with its panel beside it. */
export function MapButtons() {
  return (
    <div className={styles.mapButtons} {...keepFree}>
      <PanelsAt place="chart-buttons" />
      <GoToButton />
      <MeasureButton />
    </div>
  );
}

function GoToButton() {
  const t = useText();
  const open = useApp((s) => s.goToOpen);
  const picking = useApp((s) => s.coordinatePicking);
  return (
    <MapButton
      label={t(map.goTo)}
      icon={Locate}
      tooltip={t(map.goToHint)}
      tour="tour-coords-button"
      on={open}
      onPress={actions.toggleGoTo}
    >
      <GoToCoordinatePanel
        onGoTo={showPlace}
        onClose={actions.closeGoTo}
        picking={picking}
        onStartPick={actions.startPicking}
        onCancelPick={actions.cancelPicking}
      />
    </MapButton>
  );
}

function MeasureButton() {
  const t = useText();
  const measuring = useApp((s) => s.measureMode);
  const points = useApp((s) => s.measurePoints);
  // Hides only the panel. Measuring goes on and the points stay in the store, so the panel comes
  // back with them once the other one closes.
  const covered = useApp((s) => s.goToOpen);
  // Listens only while measuring, so Escape has no effect from here at other times.
  useEffect(() => {
    if (!measuring) return;
    const onKey = ({ key, target }: KeyboardEvent) => {
      const isTyping = target instanceof HTMLInputElement; // there Escape ends the typing
      if (key === 'Escape' && !isTyping) actions.endMeasuring();
    };
    window.addEventListener('keydown', onKey);
    // Needs the very function that was added. Otherwise old listeners would pile up with each new
    // measurement.
    return () => window.removeEventListener('keydown', onKey);
  }, [measuring]);
  return (
    <MapButton
      label={t(map.measure)}
      icon={Ruler}
      tooltip={t(map.measureHint)}
      on={measuring}
      onPress={actions.toggleMeasuring}
    >
      {!covered && (
        <MeasurePanel
          points={points}
          onUndo={actions.undoMeasurePoint}
          onClear={actions.clearMeasurePoints}
          onClose={actions.endMeasuring}
        />
      )}
    </MapButton>
  );
}
