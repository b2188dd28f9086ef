import type { ReactNode } from 'react';

export type Sign = 'square' | 'circle' | 'line' | 'dashed' | 'arrow';

const HIDDEN = '#ef4444';

/** The SVG content of each sign. It differs for a kind that is hidden on the chart. */
const SIGNS: Record<Sign, (colour: string, isVisible: boolean) => ReactNode> = {
  square: (colour, isVisible) => (
    <>
      <rect x="1" y="1" width="14" height="14" rx="2" fill={`${colour}22`} strokeWidth="1.5" />
      {isVisible && <path d="M4 8l3 3 5-6" strokeWidth="1.5" />}
    </>
  ),
  circle: (colour, isVisible) => (
    <>
      <circle cx="8" cy="8" r="5" fill={`${colour}22`} strokeWidth="1.5" />
      {isVisible && <circle cx="8" cy="8" r="2.5" fill={colour} stroke="none" />}
    </>
  ),
  line: (colour, isVisible) => slope(colour, isVisible),
  dashed: (colour, isVisible) => slope(colour, isVisible, '3 2'),
  arrow: (colour, isVisible) => (
    <>
      <path d="M8 14V4" strokeWidth="2" />
      <path d="M8 2 5 7h6z" fill={colour} stroke="none" />
      {!isVisible && <path d="M2 14 14 2" stroke={HIDDEN} strokeWidth="1.5" />}
    </>
  ),
};

const slope = (colour: string, isVisible: boolean, dash?: string) => (
  <>
    <path d="M2 12 14 4" strokeWidth="2" strokeDasharray={dash} />
    {isVisible && <circle cx="8" cy="8" r="2" fill={colour} stroke="none" />}
  </>
);

/** The sign of a kind of places in its legend, which also shows whether the kind is visible on the chart. */
export const KindSign = (props: { sign: Sign; colour: string; isVisible: boolean }) => (
  <svg width="16" height="16" fill="none" stroke={props.colour} aria-hidden="true">
    {SIGNS[props.sign](props.colour, props.isVisible)}
  </svg>
);
