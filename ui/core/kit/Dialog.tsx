import { Modal, type ModalProps } from '@mantine/core';
import { useText } from '../i18n/texts';
import { useWhenCleared } from './clearChart';
import { common } from './texts';

/** The usual width of the sidebar. Wider dialogs are placed over the chart instead, see theme.css. */
const SIDEBAR_PX = 480;

/** A modal dialog. It closes by itself when something urgent, such as a man overboard, clears the chart. */
export function Dialog({ opened = true, ...dialog }: Omit<ModalProps, 'opened'> & { opened?: boolean }) {
  const t = useText();
  useWhenCleared(() => opened && dialog.onClose());
  return (
    <Modal
      opened={opened}
      closeButtonProps={{ 'aria-label': t(common.close) }}
      data-wide={Number(dialog.size) > SIDEBAR_PX || undefined}
      {...dialog}
    />
  );
}
