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
  unavailable: ['unavailable', 'indisponible(s)'],
  connectionFailed: ['Server not responding', 'Serveur ne répond pas'],
  httpError: ['Server error', 'Erreur serveur'],
});

export const offline = defineTexts({
  bannerOffline: ['Offline mode', 'Mode hors-ligne'],
  bannerCachedData: [
    '{{tiles}} tiles, {{weather}} weather entries cached',
    '{{tiles}} tuiles, {{weather}} entrées météo en cache',
  ],
  bannerNoCache: [
    'No cached data — prepare offline mode first',
    'Aucune donnée en cache — préparez le mode hors-ligne',
  ],
});

export const answers = defineTexts({
  noAddress: ['{{name}}: no address set', '{{name}} : aucune adresse définie'],
  noKey: [
    '{{name}} needs a key of your own. Enter it in the settings.',
    '{{name}} demande une clé personnelle. Saisissez-la dans les réglages.',
  ],
  unreachable: ['{{name}} does not answer.', '{{name}} ne répond pas.'],
  refused: ['{{name}} answers: {{reason}}', '{{name}} répond : {{reason}}'],
  unusable: ['{{name}} gives no usable answer.', '{{name}} ne donne aucune réponse utilisable.'],
  minute: ['{{name}} is busy. Try again in a minute.', '{{name}} est occupé. Réessayez dans une minute.'],
  hour: [
    '{{name}} gives no more this hour. Try again after the full hour.',
    "{{name}} ne donne plus rien pour cette heure. Réessayez après l'heure pleine.",
  ],
  day: [
    '{{name}} gives no more today. Try again after midnight UTC.',
    "{{name}} ne donne plus rien aujourd'hui. Réessayez après minuit UTC.",
  ],
});
