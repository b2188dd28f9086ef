import type { LayerGroup, Map as LeafletMap } from 'leaflet';
import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useBoat } from '../../core/session/useBoat';
import { ageWhenOld } from '../signalk/readingAge';
import { ownShip } from '../texts';
import { keepInSight } from './followBoat';
import { OwnShipDrawing } from './OwnShipDrawing';
import { loadOfficialLogVessel } from './officialLogVessel';

interface OwnShipLayerProps {
  /** Keeps the chart centred on the boat. */
  followBoat: boolean;
  /** The sailor has taken hold of the chart. */
  onFollowBoatOff: () => void;
}

const AGE_STEP_MS = 5000;

/** The boat itself, where it was last known to be. */
export const OwnShipLayer = memo(({ followBoat, onFollowBoatOff }: OwnShipLayerProps) => {
  const map = useMap();
  const zoom = useZoom();
  const t = useText();
  const boat = useBoat();
  const now = useNow(AGE_STEP_MS);
  const [name] = useState(() => loadOfficialLogVessel().name);
  const drawing = useRef<OwnShipDrawing | null>(null);
  const { position, isSimulated } = boat;
  const isKnown = position !== null;
  const draw = useCallback(
    (group: LayerGroup, on: LeafletMap) => {
      if (!isKnown) return () => {};
      drawing.current = new OwnShipDrawing(group, on, isSimulated);
      return () => {
        drawing.current = null;
      };
    },
    [isKnown, isSimulated],
  );
  useLayerGroup(draw);

  const label = name || t(ownShip.unnamed);
  const age = position && ageWhenOld(position.at, now);
  const old = age ? t(ownShip.old, { age }) : undefined;
  const caution = isSimulated ? t(ownShip.simulated) : old;
  useEffect(() => {
    if (!position) return;
    drawing.current?.show({
      boat: { ...boat, position },
      zoom,
      caution,
      name: label,
      drift: t(ownShip.drift),
    });
    if (followBoat) keepInSight(map, position);
  }, [map, boat, position, followBoat, zoom, caution, label, t]);

  useEffect(() => {
    if (!followBoat) return;
    map.on('dragstart', onFollowBoatOff);
    return () => {
      map.off('dragstart', onFollowBoatOff);
    };
  }, [map, followBoat, onFollowBoatOff]);
  return null;
});
