import { defineTexts } from '../../core/i18n/texts';

export const seasonal = defineTexts({
  variable: ['What is forecast', 'Ce qui est prévu'],
  month: ['Month', 'Mois'],
  windDesc: ['10 m wind speed anomaly', 'Anomalie du vent à 10 m'],
  sst: ['SST', 'Mer'],
  sstDesc: ['Sea surface temperature anomaly', 'Anomalie de la température de surface de la mer'],
  mslp: ['Press.', 'Press.'],
  mslpDesc: ['Mean sea level pressure anomaly', 'Anomalie de la pression au niveau de la mer'],
  calmer: ['Calmer', 'Plus calme'],
  windier: ['Windier', 'Plus venté'],
  cooler: ['Cooler', 'Plus froid'],
  warmer: ['Warmer', 'Plus chaud'],
  depression: ['Depression', 'Dépression'],
  anticyclone: ['Anticyclone', 'Anticyclone'],
  usual: ['Near normal', 'Proche de la normale'],
  above: ['Above normal', 'Au-dessus de la normale'],
  below: ['Below normal', 'En dessous de la normale'],
  anomaly: ['Anomaly: {{value}}', 'Anomalie : {{value}}'],
  issued: ['Issued {{month}}, {{age}}', 'Émise en {{month}}, {{age}}'],
  thisMonth: ['the newest', 'la plus récente'],
  monthsOld: {
    one: ['one month old', 'vieille d’un mois'],
    other: ['{{count}} months old', 'vieille de {{count}} mois'],
  },
  source: [
    'ECMWF SEAS5 through Open-Meteo. A tendency, no forecast of days; it says little beyond three months. Where colours are cut off, nothing is known.',
    'ECMWF SEAS5, via Open-Meteo. Une tendance, pas une prévision de jours ; au-delà de trois mois, elle dit peu. Là où les couleurs sont coupées, rien n’est connu.',
  ],
  sourceFile: [
    'ECMWF SEAS5. A tendency, no forecast of days; it says little beyond three months. Where colours are cut off, nothing is known.',
    'ECMWF SEAS5. Une tendance, pas une prévision de jours ; au-delà de trois mois, elle dit peu. Là où les couleurs sont coupées, rien n’est connu.',
  ],
  finer: [
    'The contours become finer as the service’s free calls allow. Places to come: {{count}}',
    'Les contours s’affinent au rythme des appels gratuits du service. Points à venir : {{count}}',
  ],
  spared: [
    'The service’s free calls that are left now are kept for the weather. The months ahead in this sea come later.',
    'Les appels gratuits qui restent sont gardés pour la météo. Les mois à venir dans cette mer viendront plus tard.',
  ],
  noSea: ['The chart shows no sea.', 'La carte ne montre pas de mer.'],
  loading: ['Loading SEAS5 forecast…', 'Chargement de la prévision SEAS5…'],
  missingTitle: ['No data for this variable yet', 'Pas encore de données pour cette variable'],
  over: [
    'The forecast on board ended with {{month}}. A newer one needs a network.',
    'La prévision à bord s’arrête en {{month}}. Une plus récente demande un réseau.',
  ],
  alongRoute: ['Along your route', 'Sur votre route'],
  place: ['Waypoint', 'Waypoint'],
  needRoute: [
    'With an active route of two waypoints or more, its months stand here.',
    'Avec une route active d’au moins deux waypoints, ses mois s’affichent ici.',
  ],
  analysis: ['AI analysis', 'Analyse IA'],
});
