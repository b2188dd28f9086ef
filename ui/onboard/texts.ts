import { defineTexts } from '../core/i18n/texts';

export const leap = defineTexts({
  message: [
    'Two GPS positions are {{miles}} NM apart ({{time}}): the other one is {{place}}. The signal may be spoofed: trust bearings, soundings and dead reckoning, and compare with another receiver.',
    'Deux positions GPS sont à {{miles}} NM l’une de l’autre ({{time}}) : l’autre est {{place}}. Le signal est peut-être falsifié : fiez-vous aux relèvements, à la sonde et à l’estime, et comparez avec un autre récepteur.',
  ],
  show: ['Show both positions', 'Voir les deux positions'],
});

export const sentRouteTexts = defineTexts({
  notGoneOn: [
    'The instruments don’t go on to your next mark. Send the route to them again.',
    'Les instruments ne passent pas à votre prochaine marque. Renvoyez-leur la route.',
  ],
});
