import type { MbtilesDescription, TileAddress } from '../../../common/mbtiles';
import { desktopBridge } from '../../core/net/desktopBridge';
import { closestZooms } from '../chartDatabase';

/** Missing tiles are replaced by enlarged ones from up to this many zoom levels farther out. */
export const MAX_ENLARGED_LEVELS = 3;

/** A chart of ready-made tiles. The only thing known about its waters is where it has tiles. */
export interface PictureChart {
  id: string;
  name: string;
  /** How much it has to be enlarged for a tile of the map; null where it has nothing, undefined before `lookUp`. */
  enlargementAt(tile: TileAddress): number | null | undefined;
  /** Finds out for which tiles the chart has data. Returns null if that is known for all of them. */
  lookUp(tiles: readonly TileAddress[]): Promise<void> | null;
}

type Chart = Pick<MbtilesDescription, 'name' | 'format' | 'minZoom' | 'maxZoom'> & { id: string };

const keyOf = ({ z, x, y }: TileAddress) => `${z}/${x}/${y}`;

/** Creates a picture chart. Looked-up tiles are cached for as long as it exists. */
export function pictureChart(
  { id, name, format, minZoom, maxZoom }: Chart,
  isMounted: boolean,
): PictureChart {
  /** For each looked-up tile of the map, the zoom of the chart's closest tile there. */
  const closestZoomByTile = new Map<string, number | null>();
  const isVector = format === 'pbf';
  const findClosestZooms = (tiles: TileAddress[], levels: number) =>
    isMounted
      ? (desktopBridge()?.tileServer.closestZooms(id, tiles, levels) ?? Promise.resolve([]))
      : closestZooms(id, tiles, levels);
  return {
    id,
    name,
    enlargementAt(tile) {
      if (tile.z < minZoom) return null;
      const zoom = closestZoomByTile.get(keyOf(tile));
      // Vector tiles stay sharp when enlarged, and open water only has tiles far out. So the chart's deepest zoom counts.
      return zoom && 2 ** (tile.z - (isVector ? Math.min(tile.z, maxZoom) : zoom));
    },
    lookUp(tiles) {
      const newTiles = tiles.filter((tile) => tile.z >= minZoom && !closestZoomByTile.has(keyOf(tile)));
      if (newTiles.length === 0) return null;
      /** The same places, at the deepest zoom that the chart can have. */
      const chartTiles = newTiles.map(({ z, x, y }) => {
        const levels = Math.max(0, z - maxZoom);
        return { z: z - levels, x: x >> levels, y: y >> levels };
      });
      const store = (zooms: (number | null)[]) => {
        for (const [i, tile] of newTiles.entries()) closestZoomByTile.set(keyOf(tile), zooms[i] ?? null);
      };
      const levels = isVector ? maxZoom : MAX_ENLARGED_LEVELS;
      return findClosestZooms(chartTiles, levels).then(store, () => store([]));
    },
  };
}
