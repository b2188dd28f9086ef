/*
 * Holds the wording of the seasonal forecast as pairs, English first and French second.
 * `useSeasonal.ts` takes from it the reasons that it stores when it has no forecast to show, and
 * `variableNames.ts` takes the labels and descriptions of variables and the words for their
 * negative and positive anomalies. Nothing is computed here, so a change of wording needs no other
 * change as long as the keys and the names in double braces stay the same.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * A name in double braces has to be the same in both languages, as one set of values fills either
 * text. `monthsOld` has a pair for each plural form, and `one` spells the number out, so it has no
 * `count`. `loadSeasonal` chooses `spared` when places are missing but the quota allows no
 * request, `noSea` when no place is missing and none is cached, and `missingTitle` when a failed
 * answer gives no reason of its own.
 */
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
    'ECMWF SEAS5 through Open-Meteo. A trend, not a daily forecast, and of little value beyond three months. Where the colours end abruptly, there are no data.',
    'ECMWF SEAS5, via Open-Meteo. Une tendance, pas une prévision jour par jour, et peu fiable au-delà de trois mois. Là où les couleurs s’arrêtent net, il n’y a pas de données.',
  ],
  sourceFile: [
    'ECMWF SEAS5. A trend, not a daily forecast, and of little value beyond three months. Where the colours end abruptly, there are no data.',
    'ECMWF SEAS5. Une tendance, pas une prévision jour par jour, et peu fiable au-delà de trois mois. Là où les couleurs s’arrêtent net, il n’y a pas de données.',
  ],
  finer: [
    'The contours get finer as the service’s free quota allows. Points still to load: {{count}}',
    'Les contours s’affinent selon le quota gratuit du service. Points restant à charger : {{count}}',
  ],
  spared: [
    'The rest of the service’s free quota is reserved for the weather forecast. The seasonal forecast for this area will load later.',
    'Le reste du quota gratuit du service est réservé à la météo. La prévision saisonnière de cette zone sera chargée plus tard.',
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
    'The forecast along your route is shown here when a route with two waypoints or more is active.',
    'La prévision sur votre route s’affiche ici dès qu’une route d’au moins deux waypoints est active.',
  ],
  analysis: ['AI analysis', 'Analyse IA'],
});
