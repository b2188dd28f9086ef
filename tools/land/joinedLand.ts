import {
  type Bounds,
  Clipper,
  EndType,
  FillRule,
  JoinType,
  type Path,
  PointInPolygonResult,
  within,
} from './clipper';

/** Land on a plane with a grid of 5 m. */
export interface Layers {
  /** In true position, but coarse: all within the coastline, which ends at the mouths of rivers and lagoons. */
  coast: readonly Path[];
  /** The same without inland waters. */
  dry: readonly Path[];
  /** Finer, moved to its true place. */
  fine: readonly Path[];
  /** What the true source is too coarse for. */
  islets: readonly Path[];
  /** Where rivers and lagoons are land. */
  withoutRivers: readonly Path[];
}

/** Shores that differ by less than this are the same: the older, finer source gives its form. */
const NEAR = 29;
/** A river or lagoon has at least this part of it as inland water of the true source. */
const MIN_WATER = 0.3;
/** So much of the edge of a river or lagoon is open to the sea at most. */
const MAX_OPEN = 0.3;
/** What is open to the sea by less than this is a river in any case. */
const MOUTH = 0.05;
/** Of smaller pieces only the edge decides whether they are a river. */
const MIN_RIVER = 4000;
const EDGE = 4;
/** Closed waters from this size on are opened again. */
const MIN_BASIN = 12_000;
/** No entrance is longer. */
const ENTRANCE = 200;
/** So many points are joined at once. */
const MAX_POINTS = 30_000;
const MARGIN = 3 * NEAR;

const grown = (box: Bounds, by: number): Bounds => ({
  left: box.left - by,
  top: box.top - by,
  right: box.right + by,
  bottom: box.bottom + by,
});
const inflate = (paths: readonly Path[], by: number) =>
  paths.length ? Clipper.inflatePaths(paths, by, JoinType.Miter, EndType.Polygon) : [];
const union = (paths: readonly Path[]) => (paths.length ? Clipper.union(paths, FillRule.NonZero) : []);
const difference = (paths: readonly Path[], without: readonly Path[]) =>
  paths.length ? Clipper.difference(paths, without, FillRule.NonZero) : [];
const intersect = (paths: readonly Path[], others: readonly Path[]) =>
  paths.length && others.length ? Clipper.intersect(paths, others, FillRule.NonZero) : [];

/** Computes something from layers of land part by part, since many points at once take far longer. */
function byParts(
  box: Bounds,
  layers: readonly (readonly Path[])[],
  compute: (...layers: Path[][]) => Path[],
): Path[] {
  const around = grown(box, MARGIN);
  const parts = layers.map((paths) => within(around, paths));
  const points = parts.flat().reduce((sum, { length }) => sum + length, 0);
  if (points === 0) return [];
  if (points <= MAX_POINTS) return within(box, compute(...parts));
  const { left, top, right, bottom } = box;
  const [x, y] = [Math.round((left + right) / 2), Math.round((top + bottom) / 2)];
  const land = [
    { left, top, right: x, bottom: y },
    { left: x, top, right, bottom: y },
    { left, top: y, right: x, bottom },
    { left: x, top: y, right, bottom },
  ].flatMap((quarter) => byParts(quarter, parts, compute));
  const isCut = (path: Path) => {
    const bounds = Clipper.getBounds(path);
    return (bounds.left <= x && bounds.right >= x) || (bounds.top <= y && bounds.bottom >= y);
  };
  return [...land.filter((path) => !isCut(path)), ...union(land.filter(isCut))];
}

const areaOf = (paths: readonly Path[]) => paths.reduce((sum, path) => sum + Clipper.area(path), 0);

/** What of some land is thinner than a distance. */
const thinPartOf = (land: readonly Path[], width: number) =>
  difference(land, inflate(inflate(land, -width / 2), width / 2 + 1));

/** Those of many paths that lie in another. */
function inside(outline: Path, paths: readonly Path[]): Path[] {
  const { left, top, right, bottom } = Clipper.getBounds(outline);
  return paths.filter(([point]) => {
    if (!point || point.x < left || point.x > right || point.y < top || point.y > bottom) return false;
    return Clipper.pointInPolygon(point, outline) !== PointInPolygonResult.IsOutside;
  });
}

/** Finds the rivers and lagoons, at whose mouths the true coastline ends, among pieces of its land. */
function riversAmong(pieces: readonly Path[], inlandWater: readonly Path[], open: readonly Path[]): Path[] {
  const holes = pieces.filter((path) => Clipper.area(path) < 0);
  return pieces.filter((piece) => {
    const area = Clipper.area(piece);
    if (area < 0) return false;
    const [outline] = inflate([piece], EDGE + 1);
    if (!outline) return true;
    const openPart = areaOf(inside(outline, open)) / (Clipper.area(outline) - area);
    if (area < MIN_RIVER || openPart > MAX_OPEN) return openPart < MAX_OPEN;
    const water = areaOf(inside(piece, inlandWater)) / (area + areaOf(inside(piece, holes)));
    return openPart < MOUTH || water > MIN_WATER;
  });
}

/** Opens waters that only both sources together close: there each shore counts only where it has the other behind it. */
function reopened(box: Bounds, land: readonly Path[], { coast, fine }: Layers): readonly Path[] {
  const closed = land.filter((path) => Clipper.area(path) < -MIN_BASIN);
  if (closed.length === 0) return land;
  const around = inflate(
    closed.map((path) => Clipper.reversePath(path)),
    ENTRANCE,
  );
  const thin = byParts(box, [land, around, fine, coast], (land, around, fine, coast) =>
    thinPartOf(difference(intersect(land, around), intersect(fine, coast)), 2 * NEAR),
  );
  return byParts(box, [land, thin], difference);
}

/** Joins two sources of land. Where their shores nearly agree, the finer one gives its form, elsewhere the true one decides. */
export function joinedLand(box: Bounds, layers: Layers): Path[] {
  const { coast, dry, fine, islets, withoutRivers } = layers;
  // What only the true source has as land: new land, but also rivers and lagoons, at whose mouths its coastline ends.
  const beyond = byParts(box, [coast, [...fine, ...islets]], (coast, fine) =>
    difference(coast, inflate(fine, NEAR)),
  );
  const filled = byParts(box, [beyond, withoutRivers], intersect);
  const doubtful = byParts(box, [beyond, withoutRivers], difference);
  const inlandWater = byParts(box, [doubtful, dry], difference);
  const openEdges = byParts(box, [doubtful, coast], (pieces, coast) =>
    difference(inflate(pieces, EDGE), coast),
  );
  const rivers = riversAmong(doubtful, inlandWater, openEdges);
  const newLand = [...filled, ...doubtful].filter((path) => Clipper.area(path) > 0 && !rivers.includes(path));
  const basins = inlandWater.filter((path) => Clipper.area(path) > MIN_RIVER);
  const land = byParts(
    box,
    [coast, dry, fine, islets, newLand, rivers, basins],
    (coast, dry, fine, islets, newLand, rivers, basins) => {
      // Land of the finer source that lies out at sea goes, with its edge up to the true coast.
      const atSea = difference(fine, inflate(coast, NEAR));
      const agreed = difference(fine, difference(inflate(atSea, NEAR + 1), coast));
      if (newLand.length === 0) return union([...agreed, ...islets]);
      // The strip that `NEAR` leaves between new and agreed land is filled, but neither rivers nor other narrow waters are.
      const narrowWaters = inflate(inflate(fine, NEAR), -NEAR);
      const strip = difference(intersect(inflate(newLand, NEAR + 1), dry), [
        ...inflate(rivers, NEAR + 1),
        ...narrowWaters,
      ]);
      return union([...agreed, ...strip, ...difference(newLand, basins), ...islets]);
    },
  );
  return [...reopened(box, land, layers)];
}
