import { ActionIcon, type ActionIconProps } from '@mantine/core';
import type { LucideIcon } from 'lucide-react';
import type { ButtonHTMLAttributes } from 'react';
import { Tooltip } from './Tooltip';

type IconButtonProps = Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'color' | 'children'> &
  Pick<ActionIconProps, 'size' | 'color'> & {
    icon: LucideIcon;
    /** What it does, for the tooltip and for screen readers. */
    label: string;
    iconSize?: number;
  };

/** An action that its picture names, for rows and heads. */
export function IconButton({ icon: Icon, label, size = 28, iconSize = 16, ...button }: IconButtonProps) {
  return (
    <Tooltip content={label}>
      <ActionIcon size={size} aria-label={label} {...button}>
        <Icon size={iconSize} aria-hidden />
      </ActionIcon>
    </Tooltip>
  );
}
