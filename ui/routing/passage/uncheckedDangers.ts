import type { ContentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';

const texts = defineTexts({
  allStreams: [
    'Fog, thunderstorms, most reefs, rocks, shoals, breakwaters and bridges, power lines, harbour bars, tidal streams, traffic lanes, restricted areas and warnings by radio are not checked. Read the weather bulletin, the chart and NAVTEX.',
    'Brouillard, orages, la plupart des récifs, roches, hauts-fonds, brise-lames et ponts, lignes électriques, barres devant les ports, courants de marée, rails, zones réglementées et avertissements radio ne sont pas vérifiés. Lisez le bulletin météo, la carte et le NAVTEX.',
  ],
  otherStreams: [
    'Tidal streams are known only near {{names}}. Elsewhere they are not checked, nor are fog, thunderstorms, most reefs, rocks, shoals, breakwaters and bridges, power lines, harbour bars, traffic lanes, restricted areas and warnings by radio. Read the weather bulletin, the chart and NAVTEX.',
    'Courants de marée connus seulement près de\u00a0: {{names}}. Ailleurs, ils ne sont pas vérifiés, pas plus que le brouillard, les orages, la plupart des récifs, roches, hauts-fonds, brise-lames et ponts, les lignes électriques, barres devant les ports, rails, zones réglementées et avertissements radio. Lisez le bulletin météo, la carte et le NAVTEX.',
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
