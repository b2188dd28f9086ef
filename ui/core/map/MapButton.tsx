import type { LucideIcon } from 'lucide-react';
import { Tooltip } from '../kit/Tooltip';
import styles from './tools.module.css';

interface MapButtonProps {
  label: string;
  icon?: LucideIcon;
  tooltip: string;
  on: boolean;
  onPress: () => void;
  /** Id by which the discovery assistant finds the button. */
  tour?: string;
}

/** A toggle button for a tool, in the column of large buttons over the chart. */
export function MapButton({ label, icon: Icon, tooltip, on, onPress, tour }: MapButtonProps) {
  return (
    <Tooltip content={tooltip} position="top">
      <button type="button" className={styles.mapButton} data-tour={tour} aria-pressed={on} onClick={onPress}>
        {Icon && <Icon size={22} aria-hidden />}
        {label}
      </button>
    </Tooltip>
  );
}
