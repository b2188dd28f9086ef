import type { LeafletEventHandlerFnMap } from 'leaflet';
import { useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { create } from 'zustand';

/** The tools that want the pointer, the newest last: it has it. */
const useTools = create<{ waiting: readonly string[] }>()(() => ({ waiting: [] }));

/** The names of tools that only wait for a click begin with it. */
export const PICK_PREFIX = 'pick ';

/** The tool that clicks and drags on the chart go to; null while the chart itself has them. */
export const useToolWithPointer = () => useTools((s) => s.waiting.at(-1) ?? null);

function take(name: string): () => void {
  useTools.setState((s) => ({ waiting: [...s.waiting.filter((other) => other !== name), name] }));
  return () => useTools.setState((s) => ({ waiting: s.waiting.filter((other) => other !== name) }));
}

/**
 * Listens to the chart for a tool (measuring, picking, drawing) while it is active and no newer tool has
 * the pointer. Meanwhile everything drawn on the chart lets the pointer through, so that each click
 * reaches the tool. Keep `handlers` the same between draws.
 */
export function useChartTool(name: string, active: boolean, handlers: LeafletEventHandlerFnMap) {
  const map = useMap();
  const hasPointer = useToolWithPointer() === name;
  useEffect(() => (active ? take(name) : undefined), [name, active]);
  useEffect(() => {
    if (!hasPointer) return;
    map.getContainer().dataset.tool = name;
    map.on(handlers);
    return () => {
      map.off(handlers);
      delete map.getContainer().dataset.tool;
    };
  }, [map, name, hasPointer, handlers]);
}
