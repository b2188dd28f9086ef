import type { Map as LeafletMap } from 'leaflet';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { ChartPopup } from './ChartPopup';
import styles from './tools.module.css';
import { useToolWithPointer } from './useChartTool';

/** A layer's section in the popup for a click on the water. */
export interface WaterSection {
  /** Accessible name. */
  title: string;
  content: ReactNode;
}

/**
 * Returns a layer's section for a position; null if it has nothing there. `mentioned` has the ids or S-57 classes of the
 * objects that the sections above already show. Leave those objects out, and add the ids of your own.
 */
type SectionAt = (position: LatLng, mentioned: Set<string>) => WaterSection | null;

interface SectionSource {
  order: number;
  sectionAt: SectionAt;
}

const sectionSourcesOf = new WeakMap<LeafletMap, Set<SectionSource>>();

/**
 * Adds a layer's section to the popup that opens for a click on the water. All layers share this one popup. Sections are
 * sorted by `order`: objects 10, areas of other layers 15, rules 20, the chart's own areas 30, tides and other sea data from 40.
 */
export function useWaterSection(order: number, sectionAt: SectionAt): SectionSource {
  const map = useMap();
  const [source] = useState<SectionSource>(() => ({ order, sectionAt }));
  useEffect(() => {
    source.sectionAt = sectionAt;
  });
  useEffect(() => {
    const sources = sectionSourcesOf.get(map) ?? new Set();
    sectionSourcesOf.set(map, sources.add(source));
    return () => void sources.delete(source);
  }, [map, source]);
  return source;
}

/** The `order` of sections with rules, such as regulated areas. */
export const RULES_ORDER = 20;

/** The sections with rules that apply at a position, for the popup of a mark. */
export const rulesAt = (map: LeafletMap, position: LatLng, mentioned: Set<string>): WaterSection[] =>
  [...(sectionSourcesOf.get(map) ?? [])].flatMap(({ order, sectionAt }) =>
    order === RULES_ORDER ? (sectionAt(position, mentioned) ?? []) : [],
  );

/** The sections of all layers for a position, except that of `caller`, a layer that shows its own section itself. */
export function waterSectionsAt(
  map: LeafletMap,
  position: LatLng,
  mentioned = new Set<string>(),
  caller?: SectionSource,
): WaterSection[] {
  const otherSources = [...(sectionSourcesOf.get(map) ?? [])].filter((source) => source !== caller);
  return otherSources
    .sort((a, b) => a.order - b.order)
    .flatMap(({ sectionAt }) => sectionAt(position, mentioned) ?? []);
}

/** Opens the popup for a click on the water, that is: where there is no mark and no tool takes the click. */
export function WaterPopup() {
  const hasTool = useToolWithPointer() !== null;
  const [pressed, setPressed] = useState<{ position: LatLng; sections: readonly WaterSection[] } | null>(
    null,
  );
  const close = useCallback(() => setPressed(null), []);
  const map = useMapEvents({
    click({ latlng: { lat, lng } }) {
      if (hasTool) return;
      const sections = waterSectionsAt(map, { lat, lng });
      if (sections.length > 0) setPressed({ position: { lat, lng }, sections });
    },
  });
  if (!pressed) return null;
  const { position, sections } = pressed;
  const title = sections.map((section) => section.title).join(', ');
  return (
    <ChartPopup key={`${position.lat},${position.lng}`} position={position} title={title} onClose={close}>
      <WaterSections sections={sections} />
    </ChartPopup>
  );
}

/** The sections of a popup, separated by lines. */
export const WaterSections = ({ sections }: { sections: readonly WaterSection[] }) =>
  sections.map(({ content }, i) => (
    <div key={i} className={styles.waterSection}>
      {content}
    </div>
  ));
