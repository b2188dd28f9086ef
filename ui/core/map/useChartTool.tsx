import type { LeafletEventHandlerFnMap } from 'leaflet';
import { useEffect } from 'react';
import { useMap } from 'react-leaflet';
import { create } from 'zustand';

/** The active tools of the chart, in the order of their activation. The last one gets the pointer events. */
const useTools = create<{ active: readonly string[] }>()(() => ({ active: [] }));

/** Prefix for the names of tools that only wait for one click. */
export const PICK_PREFIX = 'pick ';

/** The tool that receives clicks and drags on the chart; null if there is none. */
export const useToolWithPointer = () => useTools((s) => s.active.at(-1) ?? null);

/** Puts a tool on top of the others. Returns the function that removes it. */
function activate(name: string): () => void {
  const withoutIt = (tools: readonly string[]) => tools.filter((tool) => tool !== name);
  useTools.setState(({ active }) => ({ active: [...withoutIt(active), name] }));
  return () => useTools.setState(({ active }) => ({ active: withoutIt(active) }));
}

/**
 * Gives a tool (measuring, picking, drawing) the chart's events while it is active, unless a newer tool has them. Marks and
 * layers ignore the pointer meanwhile, so that each click reaches the tool. Memoise `handlers`.
 */
export function useChartTool(name: string, active: boolean, handlers: LeafletEventHandlerFnMap) {
  const map = useMap();
  const hasPointer = useToolWithPointer() === name;
  useEffect(() => (active ? activate(name) : undefined), [name, active]);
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
