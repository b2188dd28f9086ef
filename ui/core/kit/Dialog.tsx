import { Modal, type ModalProps } from '@mantine/core';
import { useText } from '../i18n/texts';
import { useWhenCleared } from './floating';
import { common } from './texts';

/** Asks for the sailor's whole attention, until something more urgent needs the chart. */
export function Dialog({ opened = true, ...dialog }: Omit<ModalProps, 'opened'> & { opened?: boolean }) {
  const t = useText();
  useWhenCleared(() => opened && dialog.onClose());
  return <Modal opened={opened} closeButtonProps={{ 'aria-label': t(common.close) }} {...dialog} />;
}
