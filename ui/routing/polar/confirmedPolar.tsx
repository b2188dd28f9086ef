import type { TextLookup } from '../../core/i18n/texts';
import { confirmed } from '../../core/kit/questions';
import { polars as texts } from '../texts';
import { implausibleValueIn } from './implausibleValue';
import type { Polar } from './polar';
import { gapsIn, type PolarDraft, withGapsFilled } from './polarDraft';
import { polarPanel } from './polarTexts';

/** Maximum number of missing speeds that the question lists. */
const LISTED_GAPS = 6;

/**
 * Fills the gaps of an imported polar. Asks the sailor to confirm filled gaps and implausible values, because all plans
 * depend on the polar. Returns null if the sailor declines, or if the draft has no speeds.
 */
export async function confirmedPolar(draft: PolarDraft, t: TextLookup): Promise<Polar | null> {
  const polar = withGapsFilled(draft);
  if (!polar) return null;
  const { name } = draft;
  const gaps = gapsIn(draft);
  if (gaps.length > 0) {
    const places = gaps
      .slice(0, LISTED_GAPS)
      .map(({ twa, tws }) => t(polarPanel.gapAt, { angle: twa, wind: tws }));
    const more = gaps.length - places.length;
    if (more > 0) places.push(t(polarPanel.andMore, { count: more }));
    const isAgreed = await confirmed({
      title: t(polarPanel.gaps, { count: gaps.length, name }),
      body: t(polarPanel.gapsAt, { places: places.join(', ') }),
      action: t(polarPanel.fill),
    });
    if (!isAgreed) return null;
  }
  const implausible = implausibleValueIn(polar);
  if (!implausible) return polar;
  const isRight = await confirmed({
    title: t(texts.doubtful, { name }),
    body:
      implausible.about === 'speed' ? t(texts.speed, implausible) : t(texts[implausible.about], implausible),
    action: t(texts.useAnyway),
    refusal: t(texts.leaveOut),
  });
  return isRight ? polar : null;
}
