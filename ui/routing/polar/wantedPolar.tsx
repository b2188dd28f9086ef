/*
 * Turns a draft into a polar that the sailor has accepted. Gaps are filled first, then up to two
 * questions follow: one about the filled gaps, one about the first doubtful value. A refusal of
 * either ends with null.
 */
import type { TextLookup } from '../../core/i18n/texts';
import { confirmed } from '../../core/kit/questions';
import { polars as texts } from '../texts';
import type { Polar } from './polar';
import { polarDoubt } from './polarDoubt';
import { filledPolar, gapsIn, type PolarDraft } from './polarDraft';
import { polarPanel } from './polarTexts';

const SHOWN_GAPS = 6;

/**
 * Everything reckons with it, so gaps and what no boat does are asked about first. Null when the sailor doesn't want it, or
 * when it has no speeds.
 */
export async function wantedPolar(draft: PolarDraft, t: TextLookup): Promise<Polar | null> {
  const polar = filledPolar(draft);
  if (!polar) return null;
  const { name } = draft;
  // Taken from the draft, since the filled polar has no gaps left.
  const gaps = gapsIn(draft);
  if (gaps.length > 0) {
    const places = gaps
      .slice(0, SHOWN_GAPS)
      .map(({ twa, tws }) => t(polarPanel.gapAt, { angle: twa, wind: tws }));
    // With 8 gaps, 6 places are listed and "2 more" follows; with 6 or fewer nothing is added.
    const more = gaps.length - places.length;
    if (more > 0) places.push(t(polarPanel.andMore, { count: more }));
    const isAgreed = await confirmed({
      title: t(polarPanel.gaps, { count: gaps.length, name }),
      body: t(polarPanel.gapsAt, { places: places.join(', ') }),
      action: t(polarPanel.fill),
    });
    if (!isAgreed) return null;
  }
  // Judges the filled table, so estimated speeds are checked too.
  const doubt = polarDoubt(polar);
  if (!doubt) return polar;
  // `about` also picks the text; the remaining fields fill its placeholders.
  const { about, ...values } = doubt;
  const isRight = await confirmed({
    title: t(texts.doubtful, { name }),
    body: t(texts[about], values),
    action: t(texts.useAnyway),
    refusal: t(texts.leaveOut),
  });
  return isRight ? polar : null;
}
