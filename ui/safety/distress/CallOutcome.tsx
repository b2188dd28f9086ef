import type { ReactNode } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { vhfDsc } from '../texts';
import { useVhfDsc } from './useVhfDsc';

// Whatever became of a call, the first words are to press the radio's own button: most radios take only the position by cable.

/** What has become of the last distress call, from its first moment on. */
export function CallOutcome({ action }: { action?: ReactNode }) {
  const t = useText();
  const { status, message } = useVhfDsc();
  return (
    <Notice signal={status === 'error' ? 'danger' : 'warn'} title={t(vhfDsc.pressNow)} action={action}>
      {message && t(message.text, message.values)}
    </Notice>
  );
}

/** Shown after a press of the distress button while no call can be made. */
export function RefusedCall({ reason, action }: { reason: Text; action?: ReactNode }) {
  const t = useText();
  return (
    <Notice signal="danger" title={t(vhfDsc.pressNow)} action={action}>
      {`${t(vhfDsc.notCalled)}${t(common.colon)} ${t(reason)}`}
    </Notice>
  );
}
