import type { LayerGroup, Map as LeafletMap } from 'leaflet';
import { memo, useCallback, useEffect, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../../core/i18n/texts';
import { useZoom } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import type { NavigationReadings } from '../signalk/instrumentSnapshot';
import { ownShip } from '../texts';
import { keepInSight } from './followBoat';
import { OwnShipDrawing } from './OwnShipDrawing';
import { loadOfficialLogVessel } from './officialLogVessel';
import { useGeolocation } from './useGeolocation';

interface OwnShipLayerProps {
  navigation: NavigationReadings | null;
  /** How old the position is, once it is no longer new. */
  positionAge?: string;
  enabled: boolean;
  /** Keeps the chart centred on the boat. */
  followBoat?: boolean;
  /** The sailor has taken hold of the chart. */
  onFollowBoatOff?: () => void;
  /** A demonstration runs. */
  debugMode?: boolean;
}

/** The boat itself: where the instruments say it is, else where this computer is. */
export const OwnShipLayer = memo((props: OwnShipLayerProps) => {
  const { navigation, positionAge, enabled, followBoat = false, onFollowBoatOff, debugMode = false } = props;
  const map = useMap();
  const zoom = useZoom();
  const t = useText();
  const [name] = useState(() => loadOfficialLogVessel().name);
  const fix = useGeolocation(enabled && !debugMode && !navigation?.position);
  const drawing = useRef<OwnShipDrawing | null>(null);
  const draw = useCallback(
    (group: LayerGroup, on: LeafletMap) => {
      if (!enabled) return () => {};
      drawing.current = new OwnShipDrawing(group, on, debugMode);
      return () => {
        drawing.current = null;
      };
    },
    [enabled, debugMode],
  );
  useLayerGroup(draw);

  const label = name || t(ownShip.unnamed);
  const old = positionAge && t(ownShip.old, { age: positionAge });
  const caution = debugMode ? t(ownShip.simulated) : old;
  useEffect(() => {
    const { position } = navigation ?? {};
    const at = position ? { lat: position.latitude, lng: position.longitude } : fix;
    if (!enabled || !at) return;
    const accuracyM = position ? null : (fix?.accuracyM ?? null);
    drawing.current?.show({ at, navigation, accuracyM, zoom, caution, name: label, drift: t(ownShip.drift) });
    if (followBoat) keepInSight(map, at);
  }, [map, navigation, fix, enabled, followBoat, zoom, caution, label, t]);

  useEffect(() => {
    if (!followBoat || !onFollowBoatOff) return;
    map.on('dragstart', onFollowBoatOff);
    return () => {
      map.off('dragstart', onFollowBoatOff);
    };
  }, [map, followBoat, onFollowBoatOff]);
  return null;
});
