import { defineTexts } from '../core/i18n/texts';

export const course = defineTexts({
  noRoute: [
    'No active route. Draw one on the chart, or choose one in the route tab',
    'Aucune route active. Tracez-en une sur la carte ou choisissez-la dans l’onglet des routes',
  ],
  corridor: ['XTD Corridor', 'Corridor XTD'],
  corridorTooltip: [
    'Cross-track distance corridor along active route (coastal ±0.3 NM, ocean ±1.5 NM)',
    'Corridor d’écart de route le long de la route active (côtier ±0,3 NM, océan ±1,5 NM)',
  ],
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
    'Favorable/adverse current windows at waypoints (tidal predictions)',
    'Fenêtres de courant favorable/contraire aux waypoints (prédictions de marée)',
  ],
});

export const laylines = defineTexts({
  port: ['Port tack', 'Bâbord amures'],
  stbd: ['Starboard tack', 'Tribord amures'],
  portGybe: ['Port gybe', 'Empannage bâbord'],
  stbdGybe: ['Starboard gybe', 'Empannage tribord'],
  info: ['Laylines', 'Laylines'],
  upwind: ['Upwind', 'Au près'],
  downwind: ['Downwind', 'Au portant'],
  wind: ['Wind from', 'Vent du'],
  current: ['Current', 'Courant'],
  overshoot: ['Overshoot', 'Layline dépassée'],
  sourceBoat: ['Source: Signal K', 'Source : Signal K'],
  sourceFile: ['GRIB', 'GRIB'],
  sourceForecast: ['Source: Open-Meteo forecast', 'Source : prévision Open-Meteo'],
  noWind: {
    one: ['The wind at one mark is unknown', 'Le vent est inconnu à une marque'],
    other: ['The wind at {{count}} marks is unknown', 'Le vent est inconnu à {{count}} marques'],
  },
});

export const tideGate = defineTexts({
  favorable: ['Favorable current', 'Courant favorable'],
  adverse: ['Adverse current', 'Courant contraire'],
  cross: ['Cross current', 'Courant traversier'],
  route: ['Route', 'Route'],
  current: ['Current', 'Courant'],
  slack: ['Slack water', 'Étale'],
  none: [
    'No predicted stream within 30 NM of the marks',
    'Aucun courant prédit à moins de 30 NM des marques',
  ],
  partly: {
    one: ['No stream is known at one of the marks', 'Courant inconnu à l’une des marques'],
    other: ['No stream is known at {{count}} of the marks', 'Courant inconnu à {{count}} des marques'],
  },
});
