import { defineTexts } from '../../core/i18n/texts';

export const orcas = defineTexts({
  interactionNew: ['Interaction, recent', 'Interaction récente'],
  interactionPast: ['Interaction, past', 'Interaction passée'],
  sightingNew: ['Sighting, recent', 'Observation récente'],
  sightingPast: ['Sighting, past', 'Observation passée'],
  daysAgo: {
    one: ['{{count}} day ago', 'il y a {{count}} jour'],
    other: ['{{count}} days ago', 'il y a {{count}} jours'],
  },
  noneHere: [
    'no report here, and only Portuguese waters are covered',
    'aucun signalement ici, et seules les eaux portugaises sont couvertes',
  ],
  noGroup: [
    'without the reports of the orca working group GTOA',
    'sans les signalements du groupe de travail GTOA',
  ],
  reported: ['Reported', 'Signalé'],
  expires: ['Expires', 'Expire'],
  position: ['Position', 'Position'],
  reference: ['Notice', 'Avis'],
  source: ['Source', 'Source'],
  translated: [
    'Translated by the language model: only the original notice is authoritative.',
    'Traduit par le modèle de langage : l’avis lui-même fait foi.',
  ],
  from: [
    'Portuguese Hydrographic Institute. Its notices cover Portuguese waters only: off Galicia, in the Strait or in Biscay, no mark does not mean no orcas.',
    'Institut hydrographique portugais. Ses avis ne couvrent que les eaux portugaises : en Galice, dans le Détroit ou en Gascogne, pas de marque ne veut pas dire pas d’orques.',
  ],
});
