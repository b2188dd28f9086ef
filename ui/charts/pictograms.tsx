// Icons for the charted objects that the sailor can switch on as layers: wrecks, harbours, regulated areas.

const INK = '#10161f';

/** Creates an icon of 24 by 24 units from line drawings, in the current colour, with a dark outline to stand out on any chart. */
const pictogram = (lines: string) => () => (
  <svg
    viewBox="0 0 24 24"
    width="24"
    height="24"
    fill="none"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
  >
    <path d={lines} stroke={INK} strokeWidth="5" />
    <path d={lines} stroke="currentColor" strokeWidth="2" />
  </svg>
);

const circle = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0-${2 * radius} 0`;

export const Wreck = pictogram(`M2 21h20M4 17l-1-7 4 3 3-4 3 4 4-3 3 3-2 4zM10 9V3${circle(11, 15, 0.5)}`);
export const Warning = pictogram('M12 3 2.5 20h19zM12 9v5M12 17v.1');
/** The chart symbol for an underwater rock. */
export const Rock = pictogram(
  `M12 4v16M4 12h16${circle(7, 7, 0.5)}${circle(17, 7, 0.5)}${circle(7, 17, 0.5)}${circle(17, 17, 0.5)}`,
);
export const Ring = pictogram(circle(12, 12, 6) + circle(12, 12, 2));
export const Dot = pictogram(circle(12, 12, 3));
export const Anchor = pictogram(`${circle(12, 5, 2)}M12 7v14M8 11h8M4 14c0 4 4 7 8 7s8-3 8-7`);
export const Crosshair = pictogram(`${circle(12, 12, 9)}M3 12h18M12 3v18`);
export const PilotHouse = pictogram('M3 20h18M5 20V11l7-6 7 6v9M10 20v-5h4v5');
export const Rescue = pictogram(`${circle(12, 12, 4)}M12 2v3M12 19v3M2 12h3M19 12h3M5 5l2 2M17 17l2 2`);
export const SmallCraft = pictogram('M3 20h18M5 16V9c2-2 3 2 4.7 0s2.7 2 4.6 0 2.7 2 4.7 0v7z');
/** Stands for a zone with a maritime regulation. */
export const Rule = pictogram(`${circle(12, 12, 6)}M12 6V2M12 22v-4`);
