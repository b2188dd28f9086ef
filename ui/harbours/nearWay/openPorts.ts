import { haversineNm, type LatLng } from '../../../common/sphere';
import { SEASEEK_POIS } from '../pilot/seaSeekPois';

/**
 * Harbours that are generally known to lie open to gales from some directions, clockwise from the first to the second. From general
 * knowledge, not from a pilot book, and only those that are sure. Of all others nothing is known.
 */
const OPEN_PORTS: Readonly<Record<string, readonly [fromDeg: number, toDeg: number]>> = {
  'Angra do Heroísmo': [110, 230],
  Avatiu: [310, 70],
  'Basseterre, Saint Kitts': [130, 240],
  Coquimbo: [310, 30],
  Diélette: [250, 330],
  Doëlan: [150, 250],
  Douglas: [20, 120],
  'Funchal, Madeira': [120, 240],
  Kingstown: [200, 300],
  'Lajes das Flores': [20, 120],
  'Marciana Marina': [330, 80],
  Newlyn: [80, 160],
  Paphos: [140, 240],
  Peel: [310, 50],
  Philipsburg: [130, 230],
  Ponza: [10, 90],
  'Port Saint Mary': [80, 160],
  Quintero: [310, 30],
  'San Vicente': [260, 20],
  "St Mary's": [260, 340],
  Valparaíso: [310, 50],
  Wicklow: [10, 80],
};

const PORTS = SEASEEK_POIS.flatMap(({ name, type, lat, lng }) => {
  const sector = type === 'anchorage' ? undefined : OPEN_PORTS[name];
  return sector ? [{ lat, lng, sector }] : [];
});

/** Harbours this close to an open port are taken to lie open with it. */
const SAME_PORT_NM = 1;

/** Whether a gale from a direction is known to blow into a harbour, so that it gives little shelter. */
export const isOpenTo = ({ lat, lng }: LatLng, fromDeg: number): boolean =>
  PORTS.some(
    ({ sector: [first, last], ...port }) =>
      Math.abs(port.lat - lat) * 60 <= SAME_PORT_NM &&
      haversineNm(port.lat, port.lng, lat, lng) <= SAME_PORT_NM &&
      (fromDeg - first + 360) % 360 <= (last - first + 360) % 360,
  );
