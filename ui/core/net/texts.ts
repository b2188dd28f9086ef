import { defineTexts } from '../i18n/texts';

export const llm = defineTexts({
  starting: ['AI: Starting...', 'IA : Démarrage...'],
  downloading: ['AI: Downloading...', 'IA : Téléchargement...'],
  running: ['Local AI active', 'IA locale active'],
  stopped: ['AI stopped', 'IA arrêtée'],
  error: ['AI error', 'Erreur IA'],
  restart: ['Restart', 'Redémarrer'],
});

export const api = defineTexts({
  usage: [
    'Open-Meteo API: {{count}} / {{limit}} requests today',
    'API Open-Meteo : {{count}} / {{limit}} requêtes aujourd’hui',
  ],
  unavailable: {
    one: ['{{count}} service unavailable', '{{count}} service indisponible'],
    other: ['{{count}} services unavailable', '{{count}} services indisponibles'],
  },
  noConnection: ['No connection', 'Pas de connexion'],
  stillThere: [
    'GRIB files, stored forecasts and your own charts still work.',
    'GRIB, cartes et prévisions enregistrées restent utilisables.',
  ],
  httpError: ['Server error', 'Erreur serveur'],
});

/** Shown after the name of a service whose rate limit is used up. */
export const refusals = defineTexts({
  minute: ['busy, available again in a minute', 'occupé, disponible dans une minute'],
  hour: [
    'limit for this hour reached, available again next hour',
    'quota de l’heure épuisé, disponible l’heure suivante',
  ],
  day: [
    'limit for today reached, available again after midnight UTC',
    'quota du jour épuisé, disponible après minuit UTC',
  ],
});

export const update = defineTexts({
  updated: [
    'Brivanta was updated. Reload the page to use all of it.',
    'Brivanta a été mis à jour. Rechargez la page pour tout utiliser.',
  ],
  reload: ['Reload', 'Recharger'],
});

export const offline = defineTexts({
  stored: [
    'Stored: {{tiles}} chart tiles, {{weather}} forecasts and other answers.',
    'Enregistrés : {{tiles}} tuiles de carte, {{weather}} prévisions et autres réponses.',
  ],
});

export const requestFailures = defineTexts({
  noAddress: ['{{name}}: no address set', '{{name}} : aucune adresse définie'],
  noKey: [
    '{{name}} needs a key of your own. Enter it in the settings.',
    '{{name}} demande une clé personnelle. Saisissez-la dans les réglages.',
  ],
  noRelay: [
    'This web server passes on no requests to {{name}}.',
    'Ce serveur web ne transmet aucune requête à {{name}}.',
  ],
  unreachable: ['No connection to {{name}}.', 'Pas de connexion à {{name}}.'],
  refused: ['{{name}} answers: {{reason}}', '{{name}} répond : {{reason}}'],
  unusable: ['{{name}} gives no usable answer.', '{{name}} ne donne aucune réponse utilisable.'],
  minute: ['{{name}} is busy. Try again in a minute.', '{{name}} est occupé. Réessayez dans une minute.'],
  hour: [
    '{{name}}: limit for this hour reached. Try again next hour.',
    '{{name}} : quota de l’heure épuisé. Réessayez l’heure suivante.',
  ],
  day: [
    '{{name}}: limit for today reached. Try again after midnight UTC.',
    '{{name}} : quota du jour épuisé. Réessayez après minuit UTC.',
  ],
});

export const llmCard = defineTexts({
  title: ['Downloading AI model', 'Téléchargement du modèle IA'],
  starting: ['Starting local AI...', 'Démarrage de l’IA locale...'],
  error: ['AI startup error', 'Erreur de démarrage IA'],
  offer: ['Language model', 'Modèle de langage'],
  download: ['Download {{size}}', 'Télécharger {{size}}'],
  retry: ['Retry', 'Réessayer'],
  skip: ['Continue without AI', 'Continuer sans IA'],
});
