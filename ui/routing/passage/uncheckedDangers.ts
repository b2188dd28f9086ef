import type { ContentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';

const texts = defineTexts({
  allStreams: [
    'Fog, thunderstorms, rocks, shoals, tidal streams, traffic lanes, restricted areas and warnings by radio are not checked. Read the weather bulletin, the chart and NAVTEX.',
    'Brouillard, orages, roches, hauts-fonds, courants de marée, rails, zones réglementées et avertissements radio ne sont pas vérifiés. Lisez le bulletin météo, la carte et le NAVTEX.',
  ],
  otherStreams: [
    'Tidal streams are known only near {{names}}. Elsewhere they are not checked, nor are fog, thunderstorms, rocks, shoals, traffic lanes, restricted areas and warnings by radio. Read the weather bulletin, the chart and NAVTEX.',
    'Courants de marée connus seulement près de\u00a0: {{names}}. Ailleurs, ils ne sont pas vérifiés, pas plus que le brouillard, les orages, roches, hauts-fonds, rails, zones réglementées et avertissements radio. Lisez le bulletin météo, la carte et le NAVTEX.',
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
