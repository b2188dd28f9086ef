/*
 * Holds the wording of the tide, current and sea-level displays as pairs, English first and French
 * second, grouped by the layer or panel that shows them. A component hands a pair to the lookup it
 * gets from `useText`, along with an object that fills the `{{…}}` placeholders. A placeholder
 * must therefore have the same name in both languages and in the calling code, as with `port` in
 * `atlas.reference`. Groups are also shared across displays: the hour labels in the atlas's table
 * and tooltips use `c2dLegend.highWater`, and the atlas layer reports `stations.none`. A change of
 * wording can thus show up in more than one place.
 */
import { defineTexts } from '../core/i18n/texts';

/** Tide heights and the tide curve. */
export const tides = defineTexts({
  offline: ['Tide server offline', 'Serveur de marées hors ligne'],
  offlineHint: [
    'It is part of the desktop program. The chart shows the tides as soon as it responds.',
    'Il fait partie du programme de bureau. La carte affiche les marées dès qu’il répond.',
  ],
  desktopOnly: ['Tides are part of the desktop program.', 'Les marées font partie du programme de bureau.'],
  starting: ['The tide server is starting…', 'Le serveur de marées démarre…'],
  heightsFrom: ['Source of the heights', 'Source des hauteurs'],
  connecting: ['Looking for the tide server…', 'Recherche du serveur de marées…'],
  previous: ['Previous hour', 'Heure précédente'],
  chartTime: ['Time of the chart', 'Heure de la carte'],
  next: ['Next hour', 'Heure suivante'],
  zoomHint: ['Zoom in (level 5+) to see tide grid', 'Zoomez (niveau 5+) pour la grille de marée'],
  loading: ['Working out the heights…', 'Calcul des hauteurs…'],
  none: ['No tide station within 20 NM by water', 'Aucune station de marée à moins de 20 NM par la mer'],
  failed: ['The tide heights could not be loaded', 'Les hauteurs n’ont pas été reçues'],
  title: ['Tide', 'Marée'],
  highWater: ['HW', 'PM'],
  lowWater: ['LW', 'BM'],
  heightsAbove: ['Heights above {{datum}}', 'Hauteurs au-dessus de {{datum}}'],
  low: ['Low', 'BM'],
  high: ['High', 'PM'],
  curve: ['Tide curve (24h)', 'Courbe de marée (24 h)'],
  span: ['{{from}} to {{to}} UTC', 'du {{from}} au {{to}} UTC'],
  noneHere: [
    'No tide station within 20 NM of this place by water.',
    'Aucune station de marée à moins de 20 NM de cet endroit par la mer.',
  ],
  oddWaters: [
    '{{count}} bodies of water here have a different tide from the sea, or none: click one for details.',
    'Ici, {{count}} plans d’eau ont une autre marée que la mer, ou aucune : cliquez sur l’un d’eux pour la connaître.',
  ],
  waiting: ['Working out the tide…', 'Calcul de la marée…'],
  station: ['{{name}}, {{nm}} NM away', '{{name}}, à {{nm}} NM'],
  elsewhere: ['Approximate, from {{name}}, {{nm}} NM away', 'Marée approchée : {{name}}, à {{nm}} NM'],
  useTable: [
    'Use a tide table: no gauge tells the depth here.',
    'Consultez un annuaire des marées\u00a0: aucun marégraphe ne donne la hauteur d’eau ici.',
  ],
  notCompared: [
    'No other station to compare it with: heights can be half a metre off, or more',
    'Aucune autre station pour la comparer\u00a0: les hauteurs peuvent différer d’un demi-mètre ou plus',
  ],
  compared: ['Compared with {{others}}', 'Comparée avec {{others}}'],
  datum: [
    'Heights above {{datum}}. Charts may use a different datum, French charts a lower one.',
    'Hauteurs au-dessus de {{datum}}. Les cartes peuvent avoir un autre zéro, celles du SHOM un zéro plus bas.',
  ],
});

/** The legend of the tidal-stream atlas, which the program calls C2D. */
export const c2dLegend = defineTexts({
  title: ['Tidal Currents C2D', 'Courants de marée C2D'],
  current: ['Hourly arrows', 'Flèches horaires'],
  hour: ['Hour relative to HW', 'Heure par rapport à la PM'],
  highWater: ['HW', 'PM'],
  source: [
    'NOAA CO-OPS · French channels by the tide at Brest',
    'NOAA CO-OPS · passes françaises selon la marée à Brest',
  ],
});

/** The arrows and tables of the tidal-stream atlas. */
export const atlas = defineTexts({
  heading: ['Tidal stream', 'Courant de marée'],
  reference: ['Hours from high water at {{port}}', 'Heures par rapport à la pleine mer à {{port}}'],
  neapRate: ['neaps: {{rate}} kts', 'ME : {{rate}} kts'],
  hour: ['Hour', 'Heure'],
  springs: ['Springs (kts)', 'VE (kts)'],
  direction: ['Dir°', 'Dir°'],
  neaps: ['Neaps (kts)', 'ME (kts)'],
  source: ['Source: {{source}}', 'Source : {{source}}'],
  frenchSource: ['Brivanta’s table of French channels', 'table des passes françaises de Brivanta'],
  noHighWater: [
    'High water isn’t known at every port here: choose the hour in the legend.',
    'Pleine mer inconnue à l’un des ports : choisissez l’heure dans la légende.',
  ],
  failed: ['The tidal streams could not be loaded.', 'Les courants de marée n’ont pas pu être chargés.'],
});

/** The layer of tidal streams at stations. */
export const stations = defineTexts({
  current: ['Current: {{speed}} kts @ {{direction}}°', 'Courant : {{speed}} kts @ {{direction}}°'],
  none: ['No tidal stream is known here.', 'Aucun courant de marée n’est connu ici.'],
  noneNow: [
    'No tidal stream is known here for this hour.',
    'Aucun courant de marée n’est connu ici pour cette heure.',
  ],
  missing: [
    'No stream from {{names}}: the service gave no answer.',
    'Pas de courant de marée de {{names}} : le service n’a pas répondu.',
  ],
});

/** For layers whose pictures a service draws. */
export const pictures = defineTexts({
  parts: ['parts of the picture are missing', 'des parties de l’image manquent'],
  all: ['no picture for this time', 'aucune image reçue pour cette heure'],
  shomWaters: ['the Channel and the Bay of Biscay only', 'Manche et golfe de Gascogne seulement'],
  shomDays: ['the coming five days only', 'les cinq prochains jours seulement'],
  scale: ['Scale of {{layer}}', 'Échelle de {{layer}}'],
  noScale: ['The service gave no scale.', 'Le service n’a donné aucune échelle.'],
  pictureOf: [
    'Picture of {{time}}. Where there is no colour, nothing is known.',
    'Image du {{time}}. Sans couleur, rien n’est connu.',
  ],
});

/** The layer of forecast currents. */
export const currents = defineTexts({
  title: ['Ocean Current', 'Courant océanique'],
  negligible: ['Negligible', 'Négligeable'],
  light: ['Light', 'Faible'],
  moderate: ['Moderate', 'Modéré'],
  strong: ['Strong', 'Fort'],
  veryStrong: ['Very strong', 'Très fort'],
});

/**
 * Levels here are relative to mean sea level, unlike the heights in `tides`, which are above a
 * named datum. `noDepth` tells the sailor so, because such a level can't simply be added to a
 * charted depth. The side of the mean is put in words, so `metres` has to be a number without a
 * sign: 0.3 m under the mean reads "0.3 m below mean sea level", while -0.3 would state the
 * direction twice.
 */
export const seaLevel = defineTexts({
  title: ['Sea level', 'Niveau de la mer'],
  above: ['{{metres}} m above mean sea level', '{{metres}} m au-dessus du niveau moyen'],
  below: ['{{metres}} m below mean sea level', '{{metres}} m au-dessous du niveau moyen'],
  none: ['No sea forecast here for this hour.', 'Pas de prévision de mer ici pour cette heure.'],
  noDepth: ['Charted depths use a different datum.', 'Les sondes des cartes ont un autre zéro.'],
});

/** The panel with the current at the centre of the chart, from each source. */
export const currentSources = defineTexts({
  sourcePanelTitle: ['Current here', 'Courant ici'],
  activeSource: ['Taken from: {{name}}', 'Source retenue : {{name}}'],
  noSource: ['No source covers this point', 'Aucune source disponible à ce point'],
  allSources: ['All sources', 'Toutes les sources'],
  notCovered: ['no French channel here', 'pas de passe française ici'],
  fileWithout: ['no currents in the file here', 'GRIB sans courants ici'],
  noFile: ['no GRIB file', 'aucun GRIB chargé'],
  outside: ['outside the fetched areas', 'point hors des zones chargées'],
  nothingFetched: [
    'nothing fetched: switch “Current Forecast” on',
    'rien de chargé : activez « Courants prévus »',
  ],
});

/** The layer and the panel of the Strait of Gibraltar. */
export const strait = defineTexts({
  noCurrents: [
    'No current is known here. “Current Forecast” fetches it.',
    'Aucun courant connu ici. « Courants prévus » le charge.',
  ],
  waiting: ['Working out the tide at Tarifa…', 'Calcul de la marée à Tarifa…'],
  tideUnavailable: [
    'No tide at Tarifa: the tide server does not answer. Start it again under Settings, Services.',
    'Pas de marée à Tarifa : le serveur de marées ne répond pas. Relancez-le dans Réglages, Services.',
  ],
  desktopOnly: [
    'The tide at Tarifa comes with the desktop program only',
    'La marée à Tarifa n’est disponible qu’avec le programme de bureau',
  ],
  highWater: ['HW Tarifa', 'PM Tarifa'],
  lowWater: ['LW Tarifa', 'BM Tarifa'],
  transitE: ['Eastbound (Atl→Med)', 'Vers l’est (Atl→Méd)'],
  transitW: ['Westbound (Med→Atl)', 'Vers l’ouest (Méd→Atl)'],
  spanishShore: ['close to the Spanish shore', 'près de la côte espagnole'],
  open: ['open now', 'ouverte'],
  ahead: ['in {{gap}}', 'dans {{gap}}'],
  ago: ['{{gap}} ago', 'il y a {{gap}}'],
  note: [
    'Surface: permanent inflow ~1-2 kts (Atl→Med) modulated by tides.',
    'Surface : courant entrant permanent de 1 à 2 kts (Atl→Méd), modulé par la marée.',
  ],
  zone: ['times are UTC', 'heures UTC'],
  peak: ['Peak {{knots}} kts · {{phase}}', 'Max. {{knots}} kts · {{phase}}'],
});
