/*
 * Turns a score into a colour and a word, and a moon phase into its name, by looking up the first
 * matching row of an ordered table.
 */
import { formatWithUnit } from '../../core/i18n/format';
import type { Text } from '../../core/i18n/texts';
import { moon, scoreWords } from './fishingTexts';

/** Colour and name of a range of scores for the chance to catch a fish. */
interface ScoreLook {
  /** Lower bound, from 0 to 1. */
  from: number;
  colour: string;
  label: Text;
}

/**
 * Must run from high to low, as the first bound reached wins: 0.6 passes 0.75 by and stops at
 * 0.55, "good".
 */
const CLASSES: readonly ScoreLook[] = [
  { from: 0.75, colour: '#16a34a', label: scoreWords.excellent },
  { from: 0.55, colour: '#84cc16', label: scoreWords.good },
  { from: 0.35, colour: '#eab308', label: scoreWords.fair },
  { from: 0.2, colour: '#f97316', label: scoreWords.poor },
];
const LOWEST: ScoreLook = { from: 0, colour: '#64748b', label: scoreWords.unlikely };

export const scoreLook = (score: number): ScoreLook => CLASSES.find(({ from }) => score >= from) ?? LOWEST;

export const percentText = (score: number) => formatWithUnit(100 * score, '%', 0);

/**
 * Upper bounds, exclusive and rising. New moon spans both ends of the cycle: 0.97 is below none of
 * them and falls back to it.
 */
const PHASES: readonly [below: number, name: Text][] = [
  [0.05, moon.new],
  [0.2, moon.waxingCrescent],
  [0.3, moon.firstQuarter],
  [0.45, moon.waxingGibbous],
  [0.55, moon.full],
  [0.7, moon.waningGibbous],
  [0.8, moon.lastQuarter],
  [0.95, moon.waningCrescent],
];
export const moonPhaseName = (phase: number): Text =>
  PHASES.find(([below]) => phase < below)?.[1] ?? moon.new;
