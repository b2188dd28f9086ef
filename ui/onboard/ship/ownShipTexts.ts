/*
 * Holds the own ship's texts as pairs, English first, then French. The placeholder `{{age}}` must
 * be spelled the same in both.
 */
import { defineTexts } from '../../core/i18n/texts';

export const ownShip = defineTexts({
  unnamed: ['Own Ship', 'Mon navire'],
  drift: ['Drift', 'Dérive'],
  old: ['{{age}} old', 'il y a {{age}}'],
  reckoned: ['Dead reckoning', 'À l’estime'],
  simulated: ['Simulated', 'Simulé'],
  follow: ['Center map on vessel', 'Centrer la carte sur le navire'],
  simulations: [
    'Open simulation panel (test features without navigation)',
    'Ouvrir le panneau de simulation (tester sans naviguer)',
  ],
});
