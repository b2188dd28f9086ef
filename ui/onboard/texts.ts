import { defineTexts } from '../core/i18n/texts';

export const leap = defineTexts({
  message: [
    'The position jumped by {{miles}} NM ({{time}}). The GPS signal may be spoofed: trust bearings, soundings and dead reckoning, and compare with another receiver.',
    'La position a fait un bond de {{miles}} NM ({{time}}). Le signal GPS est peut-être falsifié : fiez-vous aux relèvements, à la sonde et à l’estime, et comparez avec un autre récepteur.',
  ],
  show: ['Show both positions', 'Voir les deux positions'],
});
