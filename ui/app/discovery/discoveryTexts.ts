import { defineTexts } from '../../core/i18n/texts';

export const discoveryChat = defineTexts({
  subtitle: [
    "Ask me anything about Brivanta — I'll show you live!",
    'Posez-moi une question sur Brivanta — je vous montre en direct !',
  ],
  placeholder: [
    'How do I see the weather? What is AIS?...',
    "Comment voir la météo ? Qu'est-ce que l'AIS ?...",
  ],
  tryAsking: ['Try asking', 'Essayez de demander'],
  /** Names a button in the manual's text: the real one has the same words on it. */
  show: ['Show {{name}}', 'Montrer {{name}}'],
  /** In place of an answer without words; the sections follow. */
  seeManual: ['The manual says:', 'Le mode d’emploi dit :'],
});

/** Questions to begin with. Each one finds its section in the manual first. */
export const discoveryStarters = defineTexts({
  weather: ['How do I see the weather forecast?', 'Comment voir les prévisions météo ?'],
  anchorages: ['Show me how to find anchorages', 'Montre-moi comment trouver des mouillages'],
  isochrone: ['How does isochrone routing work?', 'Comment fonctionne le routage isochrone ?'],
  ais: ['What is the AIS overlay?', "Qu'est-ce que l'overlay AIS ?"],
  passage: ['How do I plan a passage with weather?', 'Comment planifier une traversée avec la météo ?'],
  emergency: ['Show me the emergency navigation tools', "Montre-moi les outils de navigation d'urgence"],
  gpx: ['How do I import a GPX route?', 'Comment importer une route GPX ?'],
  seaseek: ['What is the pilot guide?', "Qu'est-ce que le guide des ports ?"],
});
