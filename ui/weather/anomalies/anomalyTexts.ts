import { defineTexts } from '../../core/i18n/texts';

/** Texts of the anomalies panel. */
export const anomalyTexts = defineTexts({
  title: ['Weather Anomalies', 'Anomalies météo'],
  explainTitle: ['What are weather anomalies?', 'Que sont les anomalies météo ?'],
  explainText: [
    'Anomalies are automatically detected from {{forecast}} using Buys-Ballot barometric rules. Rapid pressure drops signal approaching depressions, wind shifts indicate frontal passages, and sustained low pressure reveals active weather systems. Each anomaly shows the pressure change that triggered it.',
    'Les anomalies sont détectées automatiquement dans {{forecast}}, selon les règles barométriques de Buys-Ballot. Une chute rapide de pression annonce une dépression, une rotation du vent le passage d’un front, et une basse pression durable un système actif. Chaque anomalie indique la variation de pression qui l’a déclenchée.',
  ],
  ofService: ['the 7-day Open-Meteo forecast', 'la prévision Open-Meteo à 7 jours'],
  ofFile: [
    'your GRIB file (or the 7-day Open-Meteo forecast where the file has no data)',
    'votre fichier GRIB (ou la prévision Open-Meteo à 7 jours là où il n’a pas de données)',
  ],
  explainDepression: [
    'Depression forming — rapid pressure drop (>6 hPa/3h)',
    'Dépression en formation — chute rapide de pression (>6 hPa/3 h)',
  ],
  explainLowPressure: ['Active low pressure system (<1000 hPa)', 'Système dépressionnaire actif (<1000 hPa)'],
  explainFront: [
    'Frontal passage — wind shift >45° with pressure drop',
    'Passage de front — rotation du vent >45° avec chute de pression',
  ],
  explainWind: ['Wind escalation — rapid speed increase', 'Renforcement du vent — hausse rapide'],
  explainRise: [
    'Rapid pressure rise — post-frontal squall risk',
    'Hausse rapide de pression — risque de grains après le front',
  ],
  explainSquall: [
    'Squall risk — gusty winds with pressure drop',
    'Risque de grains — rafales avec chute de pression',
  ],
  noAnomalies: [
    'No sudden change of pressure or wind in the next 7 days. Slow changes are not detected.',
    'Pas de changement brusque de pression ni de vent d’ici 7 jours. Les changements lents ne sont pas détectés.',
  ],
  strongest: [
    'Strongest wind to come at {{place}}: {{speed}} kts, {{time}}.',
    'Vent le plus fort à venir par {{place}} : {{speed}} kts, {{time}}.',
  ],
  strongestWithGusts: [
    'Strongest wind to come at {{place}}: {{speed}} kts, gusts {{gust}} kts, {{time}}.',
    'Vent le plus fort à venir par {{place}} : {{speed}} kts, rafales {{gust}} kts, {{time}}.',
  ],
  lacks: ['Not known for every hour: {{parts}}', 'Pas connu à chaque heure : {{parts}}'],
  isOld: [
    'This forecast is more than a day old: no warning does not mean that it is safe.',
    'Cette prévision a plus d’un jour : pas d’alerte ne veut pas dire sans danger.',
  ],
  loading: ['Fetching the forecast for this area…', 'Chargement de la prévision pour cette zone…'],
  noForecast: ['No forecast received for this area', 'Aucune prévision reçue pour cette zone'],
  partly: [
    'Pressure and wind are only known until {{time}}. Nothing is known of the days after.',
    'Pression et vent ne sont connus que jusqu’au {{time}}. Rien n’est connu des jours suivants.',
  ],
  refresh: ['Refresh', 'Actualiser'],
  showAll: ['Show all ({{count}})', 'Tout afficher ({{count}})'],
  showLess: ['Show less', 'Voir moins'],
  depressionForming: ['Depression forming', 'Dépression en formation'],
  depressionFormingDesc: [
    'Rapid pressure drop detected — low pressure system developing. Expect strong winds within 6-12h.',
    'Chute rapide de pression — une dépression se creuse. Vents forts attendus sous 6 à 12 h.',
  ],
  rapidPressureDrop: ['Rapid pressure drop', 'Chute rapide de pression'],
  rapidPressureDropDesc: [
    'Pressure falling >3 hPa/3h — deteriorating conditions likely within 12-24h.',
    'Pression en baisse de >3 hPa/3 h — dégradation probable sous 12 à 24 h.',
  ],
  largestFall: ['largest fall of the day', 'plus forte baisse du jour'],
  rapidPressureRise: ['Rapid pressure rise', 'Hausse rapide de pression'],
  rapidPressureRiseDesc: [
    'Post-frontal clearing — watch for gusty squalls during transition.',
    'Éclaircie après le front — attention aux grains pendant la transition.',
  ],
  frontalPassage: ['Frontal passage', 'Passage de front'],
  frontalPassageDesc: [
    'Wind shift >45° with pressure drop — front passing through area.',
    'Rotation du vent >45° avec chute de pression — un front traverse la zone.',
  ],
  sustainedLowPressure: ['Low pressure system', 'Système dépressionnaire'],
  sustainedLowPressureDesc: [
    'Pressure below 1000 hPa — active weather system in area.',
    'Pression sous 1000 hPa — système actif dans la zone.',
  ],
  squallRisk: ['Squall risk', 'Risque de grains'],
  squallRiskDesc: [
    'Gusty conditions with pressure drop — squall line possible.',
    'Rafales avec chute de pression — ligne de grains possible.',
  ],
  windEscalation: ['Wind escalation', 'Renforcement du vent'],
  windEscalationDesc: [
    'Wind speed increasing rapidly — secure deck and reduce sail.',
    'Le vent forcit rapidement — assurez le pont et réduisez la toile.',
  ],
});
