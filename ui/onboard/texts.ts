import { defineTexts } from '../core/i18n/texts';

export const leap = defineTexts({
  message: [
    'The position jumped by {{miles}} NM ({{time}}). The GPS signal may be spoofed: trust bearings, soundings and dead reckoning, and compare with another receiver.',
    'La position a fait un bond de {{miles}} NM ({{time}}). Le signal GPS est peut-être falsifié : fiez-vous aux relèvements, à la sonde et à l’estime, et comparez avec un autre récepteur.',
  ],
  receiversDiffer: [
    'Two GPS receivers are {{miles}} NM apart: the other one shows {{place}}. Compare with bearings and soundings, and switch off the wrong one.',
    'Deux récepteurs GPS sont à {{miles}} NM l’un de l’autre : le second indique {{place}}. Comparez avec les relèvements et la sonde, et éteignez celui qui a tort.',
  ],
  show: ['Show both positions', 'Voir les deux positions'],
});

export const sentRouteTexts = defineTexts({
  notGoneOn: [
    'The instruments don’t go on to your next mark. Send the route to them again.',
    'Les instruments ne passent pas à votre prochaine marque. Renvoyez-leur la route.',
  ],
});
