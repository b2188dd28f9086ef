import type { MbtilesDescription, TileAddress } from '../../../common/mbtiles';
import { desktopBridge } from '../../core/net/desktopBridge';
import { closestZooms } from '../chartDatabase';

/** Levels. Where a chart's next pictures lie farther out than that, it draws none. */
export const MOST_LEVELS = 3;

/** A chart of ready pictures, or of lines from elsewhere. It tells nothing of its waters but where it has tiles. */
export interface PictureChart {
  id: string;
  name: string;
  /** How much enlarged it fills a tile of the map; null where it has nothing, undefined before it was looked up. */
  timesAt(tile: TileAddress): number | null | undefined;
  /** Null when all of them are known already. */
  lookUp(tiles: readonly TileAddress[]): Promise<void> | null;
}

type Chart = Pick<MbtilesDescription, 'name' | 'format' | 'minZoom' | 'maxZoom'> & { id: string };

const keyOf = ({ z, x, y }: TileAddress) => `${z}/${x}/${y}`;

export function pictureChart(
  { id, name, format, minZoom, maxZoom }: Chart,
  isMounted: boolean,
): PictureChart {
  /** By the tile of the map, the zoom of the chart's own tile that fills it. */
  const zooms = new Map<string, number | null>();
  const isLines = format === 'pbf';
  const ask = (tiles: TileAddress[], levels: number) =>
    isMounted
      ? (desktopBridge()?.tileServer.closestZooms(id, tiles, levels) ?? Promise.resolve([]))
      : closestZooms(id, tiles, levels);
  return {
    id,
    name,
    timesAt(tile) {
      if (tile.z < minZoom) return null;
      const zoom = zooms.get(keyOf(tile));
      // Lines stay sharp, and open water has tiles far out only: what counts is how close the chart goes at all.
      return zoom && 2 ** (tile.z - (isLines ? Math.min(tile.z, maxZoom) : zoom));
    },
    lookUp(tiles) {
      const asked = tiles.filter((tile) => tile.z >= minZoom && !zooms.has(keyOf(tile)));
      if (asked.length === 0) return null;
      const own = asked.map(({ z, x, y }) => {
        const out = Math.max(0, z - maxZoom);
        return { z: z - out, x: x >> out, y: y >> out };
      });
      const take = (found: (number | null)[]) => {
        for (const [i, tile] of asked.entries()) zooms.set(keyOf(tile), found[i] ?? null);
      };
      return ask(own, isLines ? maxZoom : MOST_LEVELS).then(take, () => take([]));
    },
  };
}
