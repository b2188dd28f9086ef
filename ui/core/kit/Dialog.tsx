import { Modal, type ModalProps } from '@mantine/core';
import { useText } from '../i18n/texts';
import { useWhenCleared } from './floating';
import { common } from './texts';

/** A wider one has no room over the sidebar, where the others stand: see theme.css. */
const SIDEBAR_PX = 480;

/** Asks for the sailor's whole attention, until something more urgent needs the chart. */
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
