import { ChevronDown, ChevronRight } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import { Legend } from '../core/map/legends/Legend';
import styles from '../core/map/legends/legends.module.css';
import { legend } from '../core/map/legends/texts';
import * as icon from './seamarkIcons';

interface LegendItem {
  label: Text;
  picture: ReactNode;
}

const BLACK = '#1e293b';
const YELLOW = '#eab308';
const RED = '#ef4444';
const GREEN = '#22c55e';

export const SEAMARK_LEGEND_SECTIONS: readonly { title: Text; items: readonly LegendItem[] }[] = [
  {
    title: legend.lateral,
    items: [
      { label: legend.portMark, picture: icon.circleMark(RED, '#dc2626') },
      { label: legend.starboardMark, picture: icon.triangleMark(GREEN, '#16a34a') },
      // To take a preferred channel to port, a boat keeps the mark to starboard, so it looks like a starboard-hand mark. For a
      // preferred channel to starboard it is the other way round.
      { label: legend.prefChannelPort, picture: icon.triangleMark(GREEN, RED) },
      { label: legend.prefChannelStarboard, picture: icon.circleMark(RED, GREEN) },
    ],
  },
  {
    title: legend.cardinal,
    items: [
      { label: legend.cardinalN, picture: icon.bandMark(BLACK, YELLOW) },
      { label: legend.cardinalS, picture: icon.bandMark(YELLOW, BLACK) },
      { label: legend.cardinalE, picture: icon.bandMark(BLACK, YELLOW, BLACK) },
      { label: legend.cardinalW, picture: icon.bandMark(YELLOW, BLACK, YELLOW) },
    ],
  },
  {
    title: legend.dangers,
    items: [
      { label: legend.isolatedDanger, picture: icon.circleMark(BLACK, RED, '●●') },
      { label: legend.safeWater, picture: icon.stripedCircleMark(RED, '#ffffff') },
      { label: legend.wreck, picture: icon.wreckSign },
    ],
  },
  {
    title: legend.lights,
    items: [
      { label: legend.lighthouse, picture: icon.starMark('#fbbf24') },
      { label: legend.lightGreen, picture: icon.lightSign(GREEN) },
      { label: legend.lightRed, picture: icon.lightSign(RED) },
      { label: legend.lightWhite, picture: icon.lightSign('#fef3c7') },
    ],
  },
  {
    title: legend.special,
    items: [
      { label: legend.specialMark, picture: icon.diamondMark(YELLOW, '#ca8a04') },
      { label: legend.anchorage, picture: icon.anchorSign },
      { label: legend.restrictedArea, picture: icon.restrictedSign },
      { label: legend.cableArea, picture: icon.cableSign },
    ],
  },
];

/** The legend of the OpenSeaMap overlay. */
export function SeamarkLegend() {
  const t = useText();
  return (
    <Legend title={legend.title}>
      {SEAMARK_LEGEND_SECTIONS.map((section) => (
        <LegendSection key={t(section.title)} title={t(section.title)}>
          <div className={styles.marks}>
            {section.items.map(({ label, picture }) => (
              <span key={t(label)}>
                <svg viewBox="0 0 20 20" width="20" height="20" aria-hidden="true">
                  {picture}
                </svg>
                {t(label)}
              </span>
            ))}
          </div>
        </LegendSection>
      ))}
      <div className={styles.source}>IALA Region A · OpenSeaMap</div>
    </Legend>
  );
}

/** A section that can be folded. */
function LegendSection({ title, children }: { title: string; children: ReactNode }) {
  const [open, setOpen] = useState(true);
  const Chevron = open ? ChevronDown : ChevronRight;
  return (
    <section>
      <button type="button" className={styles.fold} aria-expanded={open} onClick={() => setOpen(!open)}>
        <Chevron size={14} aria-hidden /> {title}
      </button>
      {open && children}
    </section>
  );
}
