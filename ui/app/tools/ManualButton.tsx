import { BookOpen } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { lazyView } from '../../core/kit/lazyView';
import { nav } from '../texts';

const ManualDialog = lazyView(async () => (await import('./ManualDialog')).ManualDialog);

/** The top bar's button for the user manual. The desktop program has it in its menu. */
export function ManualButton() {
  const t = useText();
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <IconButton
        icon={BookOpen}
        label={t(nav.manual)}
        size={40}
        iconSize={20}
        onClick={() => setOpen(true)}
      />
      {isOpen && <ManualDialog onClose={() => setOpen(false)} />}
    </>
  );
}
