/*
 * Renders the controls for following the boat and for the simulations. The component keeps no
 * state: it reads shared stores, and a click calls a toggle function from the module concerned,
 * after which the new store state comes back as the pressed look.
 */
import { FlaskConical, LocateFixed } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { useOverlays } from '../../core/session/overlays';
import { isSimulated, useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { toggleSimulationPanel } from '../simulation/useSimulationPanel';
import { ownShip } from './ownShipTexts';
import { toggleFollowBoat, useFollowBoat } from './useFollowBoat';

/** Buttons beside the switch of the layer "Own Ship": follow the boat, and open the demonstrations. */
export function OwnShipTools() {
  const t = useText();
  // Hides only the follow button. The simulations button stays, so a demonstration can be opened
  // while the layer is off.
  const isShown = useOverlays((s) => s.showOwnShip);
  const isFollowing = useFollowBoat((s) => s.isOn);
  const simulated = useSimulatedSignalK(isSimulated);
  return (
    <>
      {isShown && (
        <IconButton
          size={36}
          icon={LocateFixed}
          label={t(ownShip.follow)}
          aria-pressed={isFollowing}
          onClick={toggleFollowBoat}
        />
      )}
      <IconButton
        size={36}
        icon={FlaskConical}
        label={t(ownShip.simulations)}
        aria-pressed={simulated}
        onClick={toggleSimulationPanel}
      />
    </>
  );
}
