import type { ContentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';

const texts = defineTexts({
  allStreams: [
    'Rocks, shoals, tidal streams, traffic lanes and restricted areas are not checked. Read the chart.',
    'Roches, hauts-fonds, courants de marée, rails et zones réglementées ne sont pas vérifiés. Lisez la carte.',
  ],
  otherStreams: [
    'Tidal streams are known only near {{names}}. Elsewhere they are not checked, nor are rocks, shoals, traffic lanes and restricted areas. Read the chart.',
    'Courants de marée connus seulement près de\u00a0: {{names}}. Ailleurs, ils ne sont pas vérifiés, pas plus que les roches, hauts-fonds, rails et zones réglementées. Lisez la carte.',
  ],
});

/** Says what no verdict and no computed route takes into account. `tidalStreams` are the stations that the way meets. */
export const uncheckedDangers = (
  { tidalStreams = [] }: { tidalStreams?: readonly string[] },
  language: ContentLanguage,
): string =>
  textsIn(language)(tidalStreams.length > 0 ? texts.otherStreams : texts.allStreams, {
    names: tidalStreams.join(', '),
  });
