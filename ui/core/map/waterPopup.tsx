import type { Map as LeafletMap } from 'leaflet';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { ChartPopup } from './ChartPopup';
import styles from './tools.module.css';
import { useToolWithPointer } from './useChartTool';

/** A layer's section in the popup for a click on the water. */
export interface WaterAnswer {
  /** Accessible name. */
  title: string;
  content: ReactNode;
}

/**
 * Returns a layer's section for a position; null if it has nothing there. `mentioned` contains what sections above it show
 * already, by id or by S-57 class. Leave that out, and add your own.
 */
type AnswerAt = (at: LatLng, mentioned: Set<string>) => WaterAnswer | null;

interface Answerer {
  order: number;
  answerAt: AnswerAt;
}

const answerersOf = new WeakMap<LeafletMap, Set<Answerer>>();

/**
 * Adds a layer's section to the popup that opens for a click on the water. All layers share this one popup. Sections are
 * sorted by `order`: objects 10, areas of other layers 15, rules 20, the chart's own areas 30, tides 40.
 */
export function useWaterAnswer(order: number, answerAt: AnswerAt): Answerer {
  const map = useMap();
  const [answerer] = useState<Answerer>(() => ({ order, answerAt }));
  useEffect(() => {
    answerer.answerAt = answerAt;
  });
  useEffect(() => {
    const answerers = answerersOf.get(map) ?? new Set();
    answerersOf.set(map, answerers.add(answerer));
    return () => void answerers.delete(answerer);
  }, [map, answerer]);
  return answerer;
}

export const RULES_ORDER = 20;

/** The sections with rules that hold at a position, for the popup of a mark. */
export const rulesAt = (map: LeafletMap, at: LatLng, mentioned: Set<string>): WaterAnswer[] =>
  [...(answerersOf.get(map) ?? [])].flatMap(({ order, answerAt }) =>
    order === RULES_ORDER ? (answerAt(at, mentioned) ?? []) : [],
  );

/** The sections of all layers for a position, except of `caller`, a layer that shows its own itself. */
export function waterAnswersAt(
  map: LeafletMap,
  at: LatLng,
  mentioned = new Set<string>(),
  caller?: Answerer,
): WaterAnswer[] {
  const others = [...(answerersOf.get(map) ?? [])].filter((answerer) => answerer !== caller);
  return others.sort((a, b) => a.order - b.order).flatMap(({ answerAt }) => answerAt(at, mentioned) ?? []);
}

/** Opens the popup for a click on the water, that is: where there is no mark and no tool takes the click. */
export function WaterPopup() {
  const hasTool = useToolWithPointer() !== null;
  const [pressed, setPressed] = useState<{ at: LatLng; answers: readonly WaterAnswer[] } | null>(null);
  const close = useCallback(() => setPressed(null), []);
  const map = useMapEvents({
    click({ latlng: { lat, lng } }) {
      if (hasTool) return;
      const answers = waterAnswersAt(map, { lat, lng });
      if (answers.length > 0) setPressed({ at: { lat, lng }, answers });
    },
  });
  if (!pressed) return null;
  const { at, answers } = pressed;
  const title = answers.map((answer) => answer.title).join(', ');
  return (
    <ChartPopup key={`${at.lat},${at.lng}`} at={at} title={title} onClose={close}>
      <WaterSections answers={answers} />
    </ChartPopup>
  );
}

/** The sections of a popup, separated by lines. */
export const WaterSections = ({ answers }: { answers: readonly WaterAnswer[] }) =>
  answers.map(({ content }, i) => (
    <div key={i} className={styles.answer}>
      {content}
    </div>
  ));
