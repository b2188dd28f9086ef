/*
 * Holds the English and French texts of the regulations, English first in each pair. `ping` serves
 * the layer, its card and the legend's source line, while `pingRegLegend` names the activities for
 * both the legend and the card.
 */
import { defineTexts } from '../../core/i18n/texts';

/** Texts of the layer with the regulations from "PING", a service of the French hydrographic office (SHOM). */
export const ping = defineTexts({
  layer: ['Maritime rules', 'Réglem. nav.'],
  tooltip: [
    'French prefectoral maritime regulations: anchoring, diving, fishing, navigation restrictions',
    'Arrêtés maritimes préfectoraux français : restrictions de mouillage, plongée, pêche et navigation',
  ],
  zoomHint: ['Zoom ≥ 11', 'Zoom ≥ 11'],
  temporary: ['Temporary', 'Temporaire'],
  restriction: ['Restriction', 'Restriction'],
  activities: ['Activities', 'Activités'],
  area: ['Area', 'Zone'],
  type: ['Type', 'Type'],
  period: ['Period', 'Période'],
  season: ['Season', 'Saison'],
  decree: ['Official decree (PDF)', 'Arrêté officiel (PDF)'],
  source: ['PING Info Nautique — SHOM', 'PING Info Nautique — SHOM'],
});

/**
 * Apart from `title`, the keys are the activity codes of `RegulationActivity`, by which the labels
 * are looked up. They must stay spelled the same.
 */
export const pingRegLegend = defineTexts({
  title: ['Maritime Regulations', 'Réglementations maritimes'],
  ANCHORING: ['Anchoring', 'Mouillage'],
  DIVING: ['Diving', 'Plongée'],
  FISHING: ['Fishing', 'Pêche'],
  NAVIGATION: ['Navigation', 'Navigation'],
  WATER_SPORTS: ['Water sports & seaside', 'Sports nautiques & balnéaire'],
  PILOTAGE: ['Pilotage', 'Pilotage'],
  OTHER: ['Other', 'Autre'],
});
