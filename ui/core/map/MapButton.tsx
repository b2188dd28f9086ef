import type { LucideIcon } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { OpenedBy } from '../kit/floating';
import { Tooltip } from '../kit/Tooltip';
import styles from './tools.module.css';

interface MapButtonProps {
  label: string;
  icon?: LucideIcon;
  tooltip: string;
  on: boolean;
  onPress: () => void;
  tour?: string;
  /** The button's panel, while it is on. */
  children?: ReactNode;
}

/** One of the large buttons over the chart. */
export function MapButton({ label, icon: Icon, tooltip, on, onPress, tour, children }: MapButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  return (
    <>
      <Tooltip content={tooltip} position="top">
        <button
          ref={button}
          type="button"
          className={styles.mapButton}
          data-tour={tour}
          aria-pressed={on}
          onClick={onPress}
        >
          {Icon && <Icon size={22} aria-hidden />}
          {label}
        </button>
      </Tooltip>
      {on && <OpenedBy value={button}>{children}</OpenedBy>}
    </>
  );
}
