import type { Map as LeafletMap } from 'leaflet';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { useMap, useMapEvents } from 'react-leaflet';
import type { LatLng } from '../../../common/sphere';
import { ChartPopup } from './ChartPopup';
import styles from './tools.module.css';
import { useToolWithPointer } from './useChartTool';

/** What a layer says of the water at a place. */
export interface WaterAnswer {
  /** For a screen reader. */
  title: string;
  content: ReactNode;
}

/** `told` has what earlier answers name already, by its id or its class in S-57. */
type AnswerAt = (at: LatLng, told: Set<string>) => WaterAnswer | null;

interface Answerer {
  order: number;
  answerAt: AnswerAt;
}

const answerersOf = new WeakMap<LeafletMap, Set<Answerer>>();

/**
 * Gives a press on the water a section of its popup while the layer is on: one popup answers, whatever lies there. Lower
 * orders stand first: objects 10, areas of other layers 15, rules 20, the chart's own areas 30, tides 40.
 */
export function useWaterAnswer(order: number, answerAt: AnswerAt): Answerer {
  const map = useMap();
  const [answerer] = useState<Answerer>(() => ({ order, answerAt }));
  useEffect(() => {
    answerer.answerAt = answerAt;
  });
  useEffect(() => {
    const all = answerersOf.get(map) ?? new Set();
    answerersOf.set(map, all.add(answerer));
    return () => void all.delete(answerer);
  }, [map, answerer]);
  return answerer;
}

export const RULES_ORDER = 20;

/** The rules alone, for the popup of a mark. */
export const rulesAt = (map: LeafletMap, at: LatLng, told: Set<string>): WaterAnswer[] =>
  [...(answerersOf.get(map) ?? [])].flatMap(({ order, answerAt }) =>
    order === RULES_ORDER ? (answerAt(at, told) ?? []) : [],
  );

/** What all layers say of a place, but the one that asks and has told its own. */
export function waterAnswersAt(
  map: LeafletMap,
  at: LatLng,
  told = new Set<string>(),
  asking?: Answerer,
): WaterAnswer[] {
  const others = [...(answerersOf.get(map) ?? [])].filter((answerer) => answerer !== asking);
  return others.sort((a, b) => a.order - b.order).flatMap(({ answerAt }) => answerAt(at, told) ?? []);
}

/** Answers a press on the chart where no mark stands and no tool wants it. */
export function PressedWater() {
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

export const WaterSections = ({ answers }: { answers: readonly WaterAnswer[] }) =>
  answers.map(({ content }, i) => (
    <div key={i} className={styles.answer}>
      {content}
    </div>
  ));
