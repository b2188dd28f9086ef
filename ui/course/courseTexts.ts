import { defineTexts } from '../core/i18n/texts';

export const laylines = defineTexts({
  port: ['Port tack', 'Bâbord amures'],
  stbd: ['Starboard tack', 'Tribord amures'],
  portGybe: ['Port gybe', 'Empannage bâbord'],
  stbdGybe: ['Starboard gybe', 'Empannage tribord'],
  info: ['Laylines', 'Laylines'],
  upwind: ['Upwind', 'Au près'],
  downwind: ['Downwind', 'Au portant'],
  fetched: ['can be fetched on one tack', 'se fait sur un seul bord'],
  none: ['can’t be sailed to against the current', 'ne peut être atteinte contre le courant'],
  calm: ['too little wind to sail', 'trop peu de vent pour avancer'],
  nextMark: ['the next mark: {{how}}', 'prochaine marque : {{how}}'],
  noCurrent: ['without current', 'sans le courant'],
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
