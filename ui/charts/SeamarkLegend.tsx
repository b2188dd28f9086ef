import { ChevronDown, ChevronRight } from 'lucide-react';
import { type ReactNode, useMemo, useState } from 'react';
import { type Text, useText } from '../core/i18n/texts';
import { Legend } from '../core/map/legends/Legend';
import styles from '../core/map/legends/legends.module.css';
import { legend } from '../core/map/legends/texts';
import { useChartPlace } from '../core/session/useChartPlace';
import { type BuoyageRegion, buoyageRegionsAt } from './buoyageRegion';
import * as icon from './seamarkIcons';

interface LegendItem {
  label: Text;
  picture: ReactNode;
}

const BLACK = '#1e293b';
const YELLOW = '#eab308';
const RED = '#ef4444';
const GREEN = '#22c55e';

const RED_MARK = { fill: RED, edge: '#dc2626' };
const GREEN_MARK = { fill: GREEN, edge: '#16a34a' };

/** The marks on the two sides of a channel. Their shapes are the same in both regions. */
const CHANNEL_SIDES = {
  A: {
    port: { label: legend.portMark, ...RED_MARK },
    starboard: { label: legend.starboardMark, ...GREEN_MARK },
  },
  B: {
    port: { label: legend.portMarkB, ...GREEN_MARK },
    starboard: { label: legend.starboardMarkB, ...RED_MARK },
  },
};

function lateralMarks(region: BuoyageRegion): LegendItem[] {
  const { port, starboard } = CHANNEL_SIDES[region];
  return [
    { label: port.label, picture: icon.circleMark(port.fill, port.edge) },
    { label: starboard.label, picture: icon.triangleMark(starboard.fill, starboard.edge) },
    // To take a preferred channel to port, a boat keeps the mark to starboard, so it looks like a starboard-hand mark. For a
    // preferred channel to starboard it is the other way round.
    { label: legend.prefChannelPort, picture: icon.triangleMark(starboard.fill, port.fill) },
    { label: legend.prefChannelStarboard, picture: icon.circleMark(port.fill, starboard.fill) },
  ];
}

const OTHER_SECTIONS: readonly { title: Text; items: readonly LegendItem[] }[] = [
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

/** The legend of the OpenSeaMap overlay, for the buoyage region that the chart shows. */
export function SeamarkLegend() {
  const t = useText();
  const center = useChartPlace((s) => s.center);
  const regions = useMemo(() => buoyageRegionsAt(center), [center]);
  const lateral = regions.map((region) => ({
    title: regions.length > 1 ? `${t(legend.lateral)} (IALA ${region})` : t(legend.lateral),
    items: lateralMarks(region),
  }));
  const others = OTHER_SECTIONS.map(({ title, items }) => ({ title: t(title), items }));
  return (
    <Legend title={legend.title}>
      {[...lateral, ...others].map(({ title, items }) => (
        <LegendSection key={title} title={title}>
          <div className={styles.marks}>
            {items.map(({ label, picture }) => (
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
      <div className={styles.source}>IALA Region {regions.join(' / ')} · OpenSeaMap</div>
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
