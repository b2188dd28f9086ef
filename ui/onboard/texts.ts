import { defineTexts } from '../core/i18n/texts';

export const leap = defineTexts({
  message: [
    'The position leapt by {{miles}} NM ({{time}}). The receiver may be deceived: trust bearings, soundings and dead reckoning, and compare another receiver.',
    'La position a fait un bond de {{miles}} NM ({{time}}). Le récepteur est peut-être leurré : fiez-vous aux relèvements, à la sonde et à l’estime, et comparez avec un autre récepteur.',
  ],
  show: ['Show both places', 'Voir les deux positions'],
});
