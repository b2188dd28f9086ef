import Supercluster from 'supercluster';
import { type Box, type LatLng, shiftsIntoView } from '../../../../common/sphere';
import { boxOf } from './outline';
import type { Place } from './place';

/** Several places drawn as one mark, because they are too close together. */
export interface Cluster extends LatLng {
  count: number;
  clusterId: number;
}

export interface PlacesInView<T> {
  /** The most important first. */
  places: T[];
  clusters: Cluster[];
  /** Number of places in the view that are left out because there are too many. */
  leftOut: number;
}

export interface PlaceIndex<T> {
  inView(view: Box, zoom: number, atMost: number): PlacesInView<T>;
  /** The zoom at which a cluster splits up. */
  apartAtZoom(cluster: Cluster): number;
}

/** Distance in pixels below which places are clustered. */
const CLUSTER_PX = 44;
/** Beyond this zoom there are no clusters. */
const LAST_CLUSTER_ZOOM = 13;

const OWN_WEIGHT = 2e6;
const DANGER_WEIGHT = 1e6;
const weightOf = ({ isOwn, isDanger, rank = 0 }: Place) =>
  (isOwn ? OWN_WEIGHT : 0) + (isDanger ? DANGER_WEIGHT : 0) + rank;

/** A pseudo-random order, so that the places left out are spread over the view instead of missing in one corner. */
const pseudoRandom = (i: number) => Math.imul(i + 1, 0x9e3779b1) >>> 0;

interface Entry<T> {
  place: T;
  weight: number;
  order: number;
  /** Bounding box of a line or area; null for a point. */
  box: Box | null;
  /** Size of an area in square degrees, else 0. */
  size: number;
}

function entryOf<T extends Place>(place: T, i: number): Entry<T> {
  const box = boxOf(place);
  const isArea = place.shape?.outline.isArea ?? place.area !== undefined;
  const size = box && isArea ? (box.north - box.south) * (box.east - box.west) : 0;
  return { place, weight: weightOf(place), order: pseudoRandom(i), box, size };
}

/** Sorts the most important places first, and of two areas the smaller one, which may be inside the other. */
const byImportance = (a: Entry<Place>, b: Entry<Place>) =>
  b.weight - a.weight || a.size - b.size || a.order - b.order;

/** Builds an index that quickly finds the places in a view. */
export function indexPlaces<T extends Place>(places: readonly T[], clusters: boolean): PlaceIndex<T> {
  const entries = places.map(entryOf).sort(byImportance);
  const isNeverClustered = ({ place, box }: Entry<T>) =>
    !clusters || place.isDanger || place.isOwn || box !== null;
  const single = entries.filter(isNeverClustered);
  const clusterable = entries.filter((entry) => !isNeverClustered(entry));
  const index = new Supercluster<{ i: number }>({
    radius: CLUSTER_PX,
    extent: 256,
    maxZoom: LAST_CLUSTER_ZOOM,
  }).load(
    clusterable.map(({ place: { lat, lng } }, i) => ({
      type: 'Feature',
      geometry: { type: 'Point', coordinates: [lng, lat] },
      properties: { i },
    })),
  );

  return {
    apartAtZoom: ({ clusterId }) => index.getClusterExpansionZoom(clusterId),
    inView(view, zoom, atMost) {
      const clustersInView: Cluster[] = [];
      const entriesInView = single.filter(({ place, box }) => isInView(view, place, box));
      for (const { geometry, properties } of index.getClusters(
        [view.west, view.south, view.east, view.north],
        zoom,
      )) {
        if ('cluster' in properties) {
          const [lng = 0, lat = 0] = geometry.coordinates;
          clustersInView.push({ lat, lng, count: properties.point_count, clusterId: properties.cluster_id });
        } else entriesInView.push(clusterable[properties.i] as Entry<T>);
      }
      entriesInView.sort(byImportance);
      const ownCount = entriesInView.filter(({ place }) => place.isOwn).length; // sorted first, and never left out
      const entriesToDraw = entriesInView.slice(0, Math.max(atMost, ownCount));
      return {
        places: entriesToDraw.map(({ place }) => place),
        clusters: clustersInView,
        leftOut: entriesInView.length - entriesToDraw.length,
      };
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
  // The same for a point, but faster: it is called for thousands of places at each painting.
  return (
    lat >= view.south &&
    lat <= view.north &&
    Math.floor((view.east - lng) / 360) >= Math.ceil((view.west - lng) / 360)
  );
}
