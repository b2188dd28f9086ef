import { useEffect } from 'react';
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { Text } from '../i18n/texts';
import { type Moment, useShown } from './useShown';

interface TimedLayer {
  /** Name of what has no worst hour to show of a whole day, and so shows a single one: `hourShown`. */
  hourOnly?: Text;
}

/** The layers on the chart that draw the time of `useShown`. While there are any, the time slider names that time. */
export const useTimedLayers = create<{ layers: readonly TimedLayer[] }>()(() => ({ layers: [] }));

/** The time that a layer has to draw. Shows the time slider with it, also while the forecast is off, unless `isDrawn` is false. */
export function useLayerTime({ hourOnly, isDrawn = true }: TimedLayer & { isDrawn?: boolean } = {}): Moment {
  useEffect(() => {
    if (!isDrawn) return;
    const layer = { hourOnly };
    useTimedLayers.setState(({ layers }) => ({ layers: [...layers, layer] }));
    return () =>
      useTimedLayers.setState(({ layers }) => ({ layers: layers.filter((other) => other !== layer) }));
  }, [hourOnly, isDrawn]);
  return useShown(useShallow(({ at, span, from }) => ({ at, span, from })));
}
