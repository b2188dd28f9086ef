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
  noGroup: ['without the reports of the working group', 'sans les signalements du groupe de travail'],
  reported: ['Reported', 'Signalé'],
  expires: ['Expires', 'Expire'],
  position: ['Position', 'Position'],
  reference: ['Notice', 'Avis'],
  source: ['Source', 'Source'],
  translated: [
    'Translated by the language model: the notice itself holds.',
    'Traduit par le modèle de langue : l’avis lui-même fait foi.',
  ],
  from: [
    'Portuguese Hydrographic Institute. Its notices cover Portuguese waters: no mark off Galicia, in the Strait or in Biscay means nothing.',
    'Institut hydrographique portugais. Ses avis couvrent les eaux portugaises : l’absence de marque en Galice, dans le Détroit ou en Gascogne ne dit rien.',
  ],
});
