import { defineTexts } from '../../core/i18n/texts';

export const discoveryChat = defineTexts({
  subtitle: [
    "Ask me anything about Brivanta — I'll show you live!",
    'Posez-moi une question sur Brivanta — je vous montre en direct !',
  ],
  placeholder: [
    'How do I see the weather? What is AIS?...',
    'Comment voir la météo ? Qu’est-ce que l’AIS ?...',
  ],
  tryAsking: ['Try asking', 'Essayez de demander'],
  /** Accessible name of a label in the manual's text. Without "Show" it would be the same as the control's own name. */
  show: ['Show {{name}}', 'Montrer {{name}}'],
  /** Shown if the model replies with actions but no text. Sections of the manual follow. */
  seeManual: ['The manual says:', 'Le mode d’emploi dit :'],
});

/** Suggested questions. The manual's search must return the right section first for each of them. */
export const discoveryStarters = defineTexts({
  weather: ['How do I see the weather forecast?', 'Comment voir les prévisions météo ?'],
  anchorages: ['Show me how to find anchorages', 'Montre-moi comment trouver des mouillages'],
  isochrone: ['How does isochrone routing work?', 'Comment fonctionne le routage isochrone ?'],
  ais: ['What is the AIS overlay?', 'Qu’est-ce que l’overlay AIS ?'],
  passage: ['How do I plan a passage with weather?', 'Comment planifier une traversée avec la météo ?'],
  emergency: ['Show me the emergency navigation tools', 'Montre-moi les outils de navigation d’urgence'],
  gpx: ['How do I import a GPX route?', 'Comment importer une route GPX ?'],
  seaseek: ['What is the pilot guide?', 'Qu’est-ce que le guide des ports ?'],
});
