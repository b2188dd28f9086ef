import { Locate } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { collectTyped } from '../../core/kit/typeAhead';
import { GoToCoordinatePanel } from '../../core/map/GoToCoordinatePanel';
import { MapButton } from '../../core/map/MapButton';
import { PickTool } from '../../core/map/PickTool';
import { showPlace } from '../../core/session/useFlyTo';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { finders } from '../features';
import { map } from '../texts';
import { cancelPicking, closeGoTo, pickCoordinates, pressGoTo, startPicking, useTools } from './useTools';

/** The chart's button "Go to". */
export function GoToButton() {
  const t = useText();
  const isOpen = useTools((s) => s.goToIsOpen);
  const press = () => {
    if (!isOpen) collectTyped(); // keeps what is typed before the panel has loaded
    pressGoTo();
  };
  return (
    <MapButton
      label={t(map.goTo)}
      icon={Locate}
      tooltip={t(map.goToHint)}
      tour="tour-coords-button"
      on={isOpen}
      onPress={press}
    />
  );
}

/** The content of the panel "Go to". */
export function GoTo() {
  const wantedName = useTools((s) => s.wantedName);
  return (
    <GoToCoordinatePanel
      key={wantedName}
      finders={finders}
      wantedName={wantedName}
      onGoTo={showPlace}
      onAdd={useUserRoutes.getState().addNamedWaypoint}
      onClose={closeGoTo}
      picking={useTools((s) => s.isPicking)}
      onStartPick={startPicking}
      onCancelPick={cancelPicking}
    />
  );
}

/** The chart layer that takes the next click as a position while "Go to" asks for one. */
export function Picking() {
  const isPicking = useTools((s) => s.isPicking);
  return <PickTool active={isPicking} onPick={pickCoordinates} />;
}
