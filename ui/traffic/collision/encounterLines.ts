/*
 * Turns an encounter into tooltip lines: the figures first, then, by the kind of encounter, how
 * the ship passes, a warning, or the rule with its advice. Each translated text is escaped once,
 * either by `coloured` or where the line is built.
 */
import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import { cpaColor } from './collision';
import { isPerhapsLessAble } from './colregs';
import { colregs } from './colregsTexts';
import type { Encounter } from './encounters';

const coloured = (text: string, colour: string) =>
  `<b class="scaled" style="--scale: ${colour}">${escapeHtml(text)}</b>`;

/** The lines of a ship's tooltip about its encounter with the boat, as HTML: CPA, the rule that applies, and the advice. */
export function encounterLines(encounter: Encounter, t: TextLookup): string[] {
  const { cpa, tcpa, sog, cog, encounterType, isGiveWay, ownAction } = encounter;
  // The remainder is taken after rounding, so a course of 359.7° reads 0° and not 360°.
  const figures = [
    `${coloured(`CPA: ${formatNumber(cpa, 2)} NM`, cpaColor(cpa))} · TCPA: ${Math.round(tcpa)} min`,
    `SOG: ${formatNumber(sog, 1)} kts · COG: ${Math.round(cog) % 360}°`,
  ];
  const passes = t(colregs.passes, { passing: t(encounter.passing, { cpa: formatNumber(cpa, 2) }) });
  if (encounterType === 'safe') return [...figures, escapeHtml(passes)];
  if (encounterType === 'lying-still')
    return [...figures, coloured(`→ ${t(ownAction ?? encounter.description)}`, '#f59e0b')];
  // Without an own action, the arrow is followed by how the ship passes. The colour depends on
  // `isGiveWay` alone, so it can be amber even then.
  return [
    ...figures,
    escapeHtml(`${t(encounter.rule)}: ${t(encounter.description)}`),
    coloured(`→ ${ownAction ? t(ownAction) : passes}`, isGiveWay ? '#f59e0b' : '#4ade80'),
    `<small>${escapeHtml(t(isPerhapsLessAble(encounter) ? colregs.forEngine : colregs.underEngine))}</small>`,
  ];
}
