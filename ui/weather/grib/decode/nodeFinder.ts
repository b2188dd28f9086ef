import type { GribGrid, GribTimeStep } from './gribFile';
import { nearestGribNodes } from './gribGrid';

/** Beaufort 6. Above this a coarser grid gets the strongest wind around each node, so that small storms aren't lost. */
export const STRONG_MPS = 11;

interface Mapping {
  /** For each node of the target, the index of the nearest node in the file. */
  sources: Int32Array;
  /** For each node in the file, the index of the nearest node of the target. Null if the target isn't coarser. */
  targets: Int32Array | null;
}

const isCoarser = (target: GribGrid, grid: GribGrid) =>
  Math.abs(target.latStep) > 1.01 * Math.abs(grid.latStep) || target.lngStep > 1.01 * grid.lngStep;

/**
 * Returns a function that finds, for each node of a target grid, the node of a time step to take its values from: the nearest,
 * or in a coarser target the windiest around it if its wind is strong. -1 for a node more than `outside` steps beyond the file's
 * area.
 */
export function nodeFinder(target: GribGrid, outside: number): (step: GribTimeStep) => Int32Array {
  /** Cached by the file's grid, because time steps can have different ones. */
  const mappings = new Map<string, Mapping>();
  return ({ grid, fields: { windU, windV } }) => {
    const key = JSON.stringify(grid);
    const { sources, targets } = mappings.get(key) ?? {
      sources: nearestGribNodes(grid, target, outside),
      targets: isCoarser(target, grid) ? nearestGribNodes(target, grid, 0.5) : null,
    };
    mappings.set(key, { sources, targets });
    if (!targets || !windU || !windV) return sources;
    const strongest = new Float64Array(sources.length).fill(STRONG_MPS ** 2);
    const windiestSources = sources.slice();
    for (const [source, node] of targets.entries()) {
      const wind = node < 0 ? 0 : (windU[source] as number) ** 2 + (windV[source] as number) ** 2;
      if (!(wind > (strongest[node] ?? 0))) continue;
      strongest[node] = wind;
      windiestSources[node] = source;
    }
    return windiestSources;
  };
}
