import { ActionIcon, type ActionIconProps } from '@mantine/core';
import type { LucideIcon } from 'lucide-react';
import type { ButtonHTMLAttributes, ReactNode } from 'react';
import styles from './kit.module.css';
import { signalIcon } from './signals';
import { Tooltip } from './Tooltip';

type IconButtonProps = Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'color' | 'children'> &
  Pick<ActionIconProps, 'size' | 'color'> & {
    icon: LucideIcon;
    /** What it does, for the tooltip and for screen readers. */
    label: string;
    iconSize?: number;
    /** Preferred side of the tooltip. */
    tooltipAt?: 'top' | 'bottom';
    /** A `Light` or `WarningSign` over the icon. */
    children?: ReactNode;
  };

/** A button with only an icon. Its label is in the tooltip. */
export function IconButton({
  icon: Icon,
  label,
  size = 28,
  iconSize = 16,
  tooltipAt,
  children,
  ...button
}: IconButtonProps) {
  return (
    <Tooltip content={label} position={tooltipAt}>
      <ActionIcon size={size} className={styles.iconButton} aria-label={label} {...button}>
        <Icon size={iconSize} aria-hidden />
        {children}
      </ActionIcon>
    </Tooltip>
  );
}

/** A small light at a button's corner: something is running while its panel is closed. */
export const Light = ({ colour }: { colour: string }) => (
  <span className={styles.light} style={{ background: colour }} />
);

/** A warning sign at a button's corner: something that the button opens needs attention. */
export function WarningSign({ signal }: { signal: 'warn' | 'danger' }) {
  const Sign = signalIcon[signal];
  return <Sign size={16} className={styles.warning} color={`var(--${signal})`} aria-hidden />;
}
