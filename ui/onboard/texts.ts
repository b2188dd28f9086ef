import { defineTexts } from '../core/i18n/texts';

export const leap = defineTexts({
  message: [
    'GPS shows the boat at two places, {{miles}} NM apart ({{time}}). The other one is {{place}}. The signal may be spoofed: trust bearings, soundings and dead reckoning, and compare with another receiver.',
    'Le GPS situe le bateau à deux endroits, distants de {{miles}} NM ({{time}}). L’autre est {{place}}. Le signal est peut-être falsifié : fiez-vous aux relèvements, à la sonde et à l’estime, et comparez avec un autre récepteur.',
  ],
  show: ['Show both positions', 'Voir les deux positions'],
});

export const sentRouteTexts = defineTexts({
  notGoneOn: [
    'The instruments don’t go on to your next mark. Send the route to them again.',
    'Les instruments ne passent pas à votre prochaine marque. Renvoyez-leur la route.',
  ],
});
