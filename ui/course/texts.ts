/*
 * Supplies the wording of the route, dead-reckoning, forecast-estimate and approach tools in two
 * languages. Each entry is a pair, English first and French second, so swapping the two would show
 * the wrong language. A name in double braces is a gap for a value, and must be spelled alike in
 * both halves of its pair. Apostrophes are typographic, because a straight one would end the
 * single-quoted string.
 */
import { defineTexts } from '../core/i18n/texts';

/**
 * The corridor half-widths reach the leg labels through `width`, but the tooltip spells them out
 * as 0.3 and 1.5 NM, with a decimal comma in French. The layline hint likewise states its colours
 * and the ±8° cone in words. Change these by hand, in both languages, whenever the drawing
 * changes.
 */
export const course = defineTexts({
  noRoute: [
    'no active route. Draw one, or choose one in the route tab',
    'aucune route active. Tracez-en une, ou choisissez-la dans l’onglet des routes',
  ],
  corridor: ['XTD Corridor', 'Corridor XTD'],
  corridorTooltip: [
    'Cross-track distance corridor along active route (coastal ±0.3 NM, ocean ±1.5 NM)',
    'Corridor d’écart de route le long de la route active (côtier ±0,3 NM, océan ±1,5 NM)',
  ],
  coastalLeg: ['XTD ±{{width}} NM (coastal)', 'XTD ±{{width}} NM (côtier)'],
  oceanLeg: ['XTD ±{{width}} NM (ocean)', 'XTD ±{{width}} NM (océan)'],
  laylines: ['Laylines', 'Laylines'],
  laylinesTooltip: [
    'Optimal tack/gybe angles to reach the next waypoint upwind or downwind.\n\nWhy it matters: a sailboat can’t sail straight into the wind. Stay on your current tack until your course crosses the layline — that’s the optimal moment to tack (upwind) or gybe (downwind) to fetch the waypoint without losing distance.',
    'Angles optimaux de virement ou d’empannage pour atteindre le prochain waypoint au près ou au portant.\n\nPourquoi : un voilier ne remonte pas droit au vent. Gardez votre bord jusqu’à couper la layline — c’est le meilleur moment pour virer (près) ou empanner (portant) et atteindre le waypoint sans perdre de distance.',
  ],
  laylinesHint: [
    'Red = port tack · Green = starboard tack · Dashed orange/cyan = gybes · Light cone = wind uncertainty ±8°. Hover a line for TWA and VMC.',
    'Rouge = bâbord amures · Vert = tribord amures · Tirets orange/cyan = empannages · Cône clair = incertitude du vent ±8°. Survolez une ligne pour TWA et VMC.',
  ],
  tideGates: ['Tide Gates', 'Portes de marée'],
  tideGatesTooltip: [
    'Favourable/adverse current windows at waypoints (tidal predictions)',
    'Fenêtres de courant favorable/contraire aux waypoints (prédictions de marée)',
  ],
});

/**
 * `noPosition` and `noSteering` name what is lacking before any reckoning can be made, while
 * `notSteered` tells for how long the instruments have been out. `age` and `speed` come in as
 * values, but the 0.5 kts of `tooSlow` is plain text, so a different limit needs an edit in both
 * halves.
 */
export const reckoning = defineTexts({
  layer: ['Dead Reckoning', 'Estime'],
  layerTooltip: [
    'Estimated position if GPS lost, based on last HDG/SOG + current',
    'Position estimée en cas de perte du GPS, d’après le dernier cap et la vitesse',
  ],
  layerHint: ['Requires Signal K (own ship position)', 'Requiert Signal K (position du navire)'],
  start: ['Last known position', 'Dernière position connue'],
  fixAge: ['{{age}} ago', 'il y a {{age}}'],
  estimated: ['Estimated position, no fix for {{age}}', 'Position estimée, sans GPS depuis {{age}}'],
  leeway: ['Leeway', 'Dérive'],
  currentUnknown: [
    'Current unknown: up to {{speed}} kts allowed for',
    'Courant inconnu : jusqu’à {{speed}} kts pris en compte',
  ],
  noPosition: ['No known position to start from', 'Aucune position de départ connue'],
  noSteering: ['Heading or speed unknown: no dead reckoning', 'Cap ou vitesse inconnus : pas d’estime'],
  notSteered: ['Compass or log not working for {{age}}', 'Compas ou loch hors service depuis {{age}}'],
  tooSlow: ['The boat makes less than 0.5 kts', 'Le bateau fait moins de 0,5 kts'],
});

/**
 * No entry has a gap to fill. The hint gives the steps in the order the user takes them, the start
 * point before heading and horizon, and names both sources of the wind.
 */
export const estimateLayer = defineTexts({
  title: ['GRIB estimate', 'Estime GRIB'],
  layerTooltip: [
    'Dead-reckoning preview: hold a course and see where the forecast + your polar put you',
    'Estime prévisionnelle : tenez un cap et voyez où la prévision et votre polaire vous mènent',
  ],
  layerHint: [
    'Click the map to set a start point, then set a heading and horizon. Uses the loaded GRIB, or the current wind.',
    'Cliquez sur la carte pour fixer le départ, puis réglez cap et horizon. Le vent vient du GRIB chargé, ou est celui du moment.',
  ],
});

/**
 * `tab` is the short form of the name and `layer` the full one. No entry here has a gap to fill
 * either.
 */
export const approachLayer = defineTexts({
  tab: ['Approach', 'Approche'],
  layer: ['Coastal Approach', 'Plan d’approche'],
  layerTooltip: [
    'Marks of your own charts near a harbour, their bearings, and which of them stand in line',
    'Amers de vos cartes près d’un port, leurs relèvements, et lesquels sont alignés',
  ],
  layerHint: [
    'Click on the map near a harbor to generate an approach plan',
    'Cliquez sur la carte près d’un port pour établir un plan d’approche',
  ],
});
