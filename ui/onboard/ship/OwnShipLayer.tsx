import type { LayerGroup, Map as LeafletMap } from 'leaflet';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../../core/i18n/texts';
import { onChangeOf } from '../../core/kit/reportFaults';
import { useNow } from '../../core/kit/useNow';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { type BoatPosition, useBoat } from '../../core/session/useBoat';
import { useFlyTo } from '../../core/session/useFlyTo';
import { useReckoning } from '../../core/session/useReckoning';
import { ageWhenOld } from '../signalk/readingAge';
import { useSimulatedSignalK } from '../simulation/useSimulatedSignalK';
import { keepInSight } from './followBoat';
import { OwnShipDrawing } from './OwnShipDrawing';
import { ownShip } from './ownShipTexts';
import { stopFollowingBoat, useFollowBoat } from './useFollowBoat';
import { loadOfficialLogVessel } from './vesselInfo';

const AGE_STEP_MS = 5000;

/** The position by dead reckoning while the boat is drawn there, else null. */
function reckonedPosition(): BoatPosition | null {
  const { reckoned, isOwnShip } = useReckoning.getState();
  if (!reckoned || !isOwnShip) return null;
  const { lat, lng, at } = reckoned;
  return { lat, lng, at, source: 'instruments', accuracyM: null };
}

/** The chart layer "Own Ship": the boat at its last known position. Keeps it in sight while the chart follows the boat. */
export function OwnShipLayer() {
  const map = useMap();
  const zoom = useZoom();
  const t = useText();
  const isReckoned = useReckoning((s) => s.isOwnShip && s.reckoned !== null);
  const hasPosition = useBoat((s) => s.position !== null) || isReckoned;
  const followBoat = useFollowBoat((s) => s.isOn);
  const scenario = useSimulatedSignalK((s) => s.scenario);
  const now = useNow(AGE_STEP_MS);
  const [name] = useState(() => loadOfficialLogVessel().name);
  const drawing = useRef<OwnShipDrawing | null>(null);
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (!hasPosition) return () => {};
      drawing.current = new OwnShipDrawing(group, map, scenario !== null);
      return () => {
        drawing.current = null;
      };
    },
    [hasPosition, scenario],
  );
  useLayerGroup(draw);

  const label = name || t(ownShip.unnamed);
  // Subscribes, because rendering this view for each position would cost more than moving the boat.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new drawing is empty, and a zoom can move the boat off the middle
  useEffect(() => {
    const show = () => {
      const boat = useBoat.getState();
      const reckoned = reckonedPosition();
      const position = reckoned ?? boat.position;
      if (!position) return;
      const age = ageWhenOld(position.at, now);
      const ageText = age ? t(ownShip.old, { age }) : undefined;
      const caution = reckoned ? t(ownShip.reckoned) : ageText;
      drawing.current?.show({
        boat: { ...boat, position },
        caution: boat.isSimulated ? t(ownShip.simulated) : caution,
        name: label,
        drift: t(ownShip.drift),
      });
      if (followBoat) keepInSight(map, position);
    };
    show();
    const unsubscribes = [onChangeOf(useBoat, show), onChangeOf(useReckoning, show)];
    return () => {
      for (const unsubscribe of unsubscribes) unsubscribe();
    };
  }, [map, draw, followBoat, zoom, now, label, t]);

  useEffect(() => {
    if (!followBoat) return;
    map.on('dragstart', stopFollowingBoat);
    const unsubscribe = onChangeOf(useFlyTo, stopFollowingBoat); // the chart is moved to another place
    return () => {
      unsubscribe();
      map.off('dragstart', stopFollowingBoat);
    };
  }, [map, followBoat]);
  return null;
}
