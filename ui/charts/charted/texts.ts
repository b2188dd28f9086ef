import { defineTexts } from '../../core/i18n/texts';

export const chartScale = defineTexts({
  name: ['Chart', 'Carte'],
  enlarged: ['{{chart}}, enlarged {{times}} times', '{{chart}}, agrandie {{times}} fois'],
  tooCoarse: [
    '{{chart}}, enlarged {{times}} times: too coarse where vertical lines are drawn',
    '{{chart}}, agrandie {{times}} fois : trop grossière sous les traits verticaux',
  ],
});
