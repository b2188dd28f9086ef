import { ActionIcon, Button, Group } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../i18n/texts';
import { Notice } from '../kit/signals';
import { common } from '../kit/texts';
import { ChartNote } from './ChartNote';

interface NoWatchNoteProps {
  title: string;
  /** Why a watch is needed now. */
  children: string;
  onSwitchOn: () => void;
  onDismiss: () => void;
}

/** Notice on the chart that a watch is needed and switched off, with a button that switches it on. */
export function NoWatchNote({ title, children, onSwitchOn, onDismiss }: NoWatchNoteProps) {
  const t = useText();
  const action = (
    <Group gap="xs" wrap="nowrap">
      <Button onClick={onSwitchOn}>{t(common.switchOn)}</Button>
      <ActionIcon aria-label={t(common.close)} onClick={onDismiss}>
        <X size={16} />
      </ActionIcon>
    </Group>
  );
  return (
    <ChartNote>
      <Notice strip signal="warn" title={title} action={action}>
        {children}
      </Notice>
    </ChartNote>
  );
}
