import { defineTexts } from '../core/i18n/texts';

export const leap = defineTexts({
  message: [
    'GPS showed the boat at two places {{miles}} NM apart ({{time}}): {{from}} and {{to}}. The signal may be spoofed: trust bearings, soundings and dead reckoning, compare with another receiver, and switch off the wrong one.',
    'Le GPS a situé le bateau à deux endroits distants de {{miles}} NM ({{time}}) : {{from}} et {{to}}. Le signal est peut-être falsifié : fiez-vous aux relèvements, à la sonde et à l’estime, comparez avec un autre récepteur et éteignez celui qui a tort.',
  ],
  show: ['Show both positions', 'Voir les deux positions'],
});

export const sentRouteTexts = defineTexts({
  notGoneOn: [
    'The instruments don’t go on to your next mark. Send the route to them again.',
    'Les instruments ne passent pas à votre prochaine marque. Renvoyez-leur la route.',
  ],
});
