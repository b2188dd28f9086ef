import Supercluster from 'supercluster';
import { type Box, type LatLng, shiftsIntoView } from '../../../../common/sphere';
import { boxOf } from './outline';
import type { Place } from './place';

/** Several places that lie too close together to be told apart. */
export interface Cluster extends LatLng {
  count: number;
  clusterId: number;
}

export interface PlacesInView<T> {
  /** The most important first. */
  places: T[];
  clusters: Cluster[];
  /** How many of the view's places there was no room for. */
  leftOut: number;
}

export interface PlaceIndex<T> {
  inView(view: Box, zoom: number, atMost: number): PlacesInView<T>;
  /** Zoom from which a cluster's places stand apart. */
  apartAtZoom(cluster: Cluster): number;
}

/** Distance in pixels below which places are clustered. */
const CLUSTER_PX = 44;
/** Deeper in, places stand alone, however close. */
const LAST_CLUSTER_ZOOM = 13;

const OWN = 2e6;
const DANGER = 1e6;
const weightOf = ({ isOwn, isDanger, rank = 0 }: Place) => (isOwn ? OWN : 0) + (isDanger ? DANGER : 0) + rank;

/** An order without pattern, so that what is left out is missing everywhere a little, and not in one corner. */
const scattered = (i: number) => Math.imul(i + 1, 0x9e3779b1) >>> 0;

interface Entry<T> {
  place: T;
  weight: number;
  order: number;
  /** Of a line or area; a mark is where it is. */
  box: Box | null;
  /** Of an area, in square degrees. */
  size: number;
}

function entryOf<T extends Place>(place: T, i: number): Entry<T> {
  const box = boxOf(place);
  const isArea = place.shape?.outline.isArea ?? place.area !== undefined;
  const size = box && isArea ? (box.north - box.south) * (box.east - box.west) : 0;
  return { place, weight: weightOf(place), order: scattered(i), box, size };
}

/** The most important first. Of areas that lie in one another, that is the inner one. */
const byImportance = (a: Entry<Place>, b: Entry<Place>) =>
  b.weight - a.weight || a.size - b.size || a.order - b.order;

/** Sorts places so that those of any view are found at once. */
export function indexPlaces<T extends Place>(places: readonly T[], clusters: boolean): PlaceIndex<T> {
  const entries = places.map(entryOf).sort(byImportance);
  const standsAlone = ({ place, box }: Entry<T>) =>
    !clusters || place.isDanger || place.isOwn || box !== null;
  const alone = entries.filter(standsAlone);
  const crowd = entries.filter((entry) => !standsAlone(entry));
  const index = new Supercluster<{ i: number }>({
    radius: CLUSTER_PX,
    extent: 256,
    maxZoom: LAST_CLUSTER_ZOOM,
  }).load(
    crowd.map(({ place: { lat, lng } }, i) => ({
      type: 'Feature',
      geometry: { type: 'Point', coordinates: [lng, lat] },
      properties: { i },
    })),
  );

  return {
    apartAtZoom: ({ clusterId }) => index.getClusterExpansionZoom(clusterId),
    inView(view, zoom, atMost) {
      const clusters: Cluster[] = [];
      const found = alone.filter(({ place, box }) => isInView(view, place, box));
      for (const { geometry, properties } of index.getClusters(
        [view.west, view.south, view.east, view.north],
        zoom,
      )) {
        if ('cluster' in properties) {
          const [lng = 0, lat = 0] = geometry.coordinates;
          clusters.push({ lat, lng, count: properties.point_count, clusterId: properties.cluster_id });
        } else found.push(crowd[properties.i] as Entry<T>);
      }
      found.sort(byImportance);
      const own = found.findIndex(({ place }) => !place.isOwn);
      const shown = found.slice(0, Math.max(atMost, own === -1 ? found.length : own));
      return { places: shown.map(({ place }) => place), clusters, leftOut: found.length - shown.length };
    },
  };
}

function isInView(view: Box, { lat, lng }: LatLng, box: Box | null): boolean {
  if (box)
    return (
      box.north >= view.south &&
      box.south <= view.north &&
      shiftsIntoView(view, box.west, box.east).length > 0
    );
  // The same for a point. Every one of thousands is asked for each picture.
  return (
    lat >= view.south &&
    lat <= view.north &&
    Math.floor((view.east - lng) / 360) >= Math.ceil((view.west - lng) / 360)
  );
}
