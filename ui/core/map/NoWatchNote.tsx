import { ActionIcon, Button, Group } from '@mantine/core';
import { X } from 'lucide-react';
import { useEffect } from 'react';
import { useText } from '../i18n/texts';
import { Notice } from '../kit/signals';
import { common } from '../kit/texts';
import { followOtherWindows, sendToOtherWindows } from '../store/smallStore';
import { ChartNote } from './ChartNote';

interface NoWatchNoteProps {
  /** Name of the watch, by which other windows know what was closed. */
  watch: string;
  title: string;
  /** Why a watch is needed now. */
  children: string;
  onSwitchOn: () => void;
  /** Called when the notice is closed, in this window or another one. */
  onDismiss: () => void;
}

/** Notice on the chart that a watch is needed and switched off, with a button that switches it on. */
export function NoWatchNote({ watch, title, children, onSwitchOn, onDismiss }: NoWatchNoteProps) {
  const t = useText();
  const key = `closed-${watch}-note-of-brivanta`;
  useEffect(() => followOtherWindows(key, onDismiss), [key, onDismiss]);
  const close = () => {
    sendToOtherWindows(key, String(Date.now()));
    onDismiss();
  };
  const action = (
    <Group gap="xs" wrap="nowrap">
      <Button onClick={onSwitchOn}>{t(common.switchOn)}</Button>
      <ActionIcon aria-label={t(common.close)} onClick={close}>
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
