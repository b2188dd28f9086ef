/*
 * Draws a warning sign as an inline SVG for each severity and bundles it with a label and map
 * styling. The severity picks the outline from a table, a thin component per severity fixes that
 * choice, and the exported record hands these components to whoever draws a list row or a place.
 * Nothing here holds state.
 */
import type { ComponentType } from 'react';
import type { Text } from '../../core/i18n/texts';
import type { PlaceKind } from '../../core/map/places/place';
import { nav } from '../warningsTexts';
import type { NavWarningSeverity } from './navWarning';

/**
 * The last two digits are the opacity: cc is 204 of 255, so 80 %, and a little of the chart shows
 * through the sign.
 */
const BACKGROUND = '#0a1628cc';

/** Each severity has its own shape, so that colour isn't the only difference. */
const SHAPES: Record<NavWarningSeverity, string> = {
  danger: 'M12 2 23 22H1Z',
  warning: 'M12 1.5a10.5 10.5 0 1 0 .01 0Z',
  caution: 'M12 1 23 12 12 23 1 12Z',
  info: 'M4 2H20A2 2 0 0 1 22 4V20A2 2 0 0 1 20 22H4A2 2 0 0 1 2 20V4A2 2 0 0 1 4 2Z',
};

interface SignProps {
  size?: number | string;
}

/**
 * The outline and exclamation mark take currentColor, so the sign has the text colour of its
 * surroundings. The dot is a stroke 0.1 long whose round caps make it visible. In the triangle the
 * mark sits 2 units lower, where the shape is wider.
 */
const WarningSign = ({ severity, size = 24 }: SignProps & { severity: NavWarningSeverity }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" xmlns="http://www.w3.org/2000/svg" aria-hidden="true">
    <path
      d={SHAPES[severity]}
      fill={BACKGROUND}
      stroke="currentColor"
      strokeWidth="1.8"
      strokeLinejoin="round"
    />
    <path
      d={severity === 'danger' ? 'M12 9v6M12 18v.1' : 'M12 7v6M12 16.5v.1'}
      stroke="currentColor"
      strokeWidth="2.6"
      strokeLinecap="round"
    />
  </svg>
);
const DangerSign = (props: SignProps) => <WarningSign severity="danger" {...props} />;
const CircleSign = (props: SignProps) => <WarningSign severity="warning" {...props} />;
const DiamondSign = (props: SignProps) => <WarningSign severity="caution" {...props} />;
const SquareSign = (props: SignProps) => <WarningSign severity="info" {...props} />;

const look = (icon: ComponentType<SignProps>, label: Text, colour: string) => ({
  icon,
  label,
  colour,
  isPicture: true,
  fillOpacity: 0.12,
  dash: [4, 4],
});

/** Icon, name and colours of each severity, for the list and the chart. */
export const SEVERITY_LOOK = {
  danger: look(DangerSign, nav.danger, '#ef4444'),
  warning: look(CircleSign, nav.warning, '#f97316'),
  caution: look(DiamondSign, nav.caution, '#eab308'),
  info: look(SquareSign, nav.info, '#3b82f6'),
} satisfies Record<NavWarningSeverity, PlaceKind>;
