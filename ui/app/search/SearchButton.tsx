import { Search } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Boundary } from '../../core/kit/Boundary';
import { Dialog } from '../../core/kit/Dialog';
import { IconButton } from '../../core/kit/IconButton';
import { lazyView } from '../../core/kit/lazyView';
import { nav } from '../texts';

const SmartSearchBox = lazyView<{ onChosen: () => void }>(
  async () => (await import('./SmartSearchBox')).SmartSearchBox,
);

/** Opens the search, as Ctrl+K does. */
export function SearchButton() {
  const t = useText();
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      if (!(event.ctrlKey || event.metaKey) || event.key !== 'k') return;
      event.preventDefault();
      setOpen(true);
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, []);
  const close = () => setOpen(false);
  return (
    <div data-tour="tour-search-bar">
      <IconButton
        icon={Search}
        label={t(nav.search)}
        size={40}
        iconSize={20}
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
      />
      <Dialog opened={isOpen} onClose={close} title={t(nav.search)} size={480} centered={false}>
        <Boundary>
          <SmartSearchBox onChosen={close} />
        </Boundary>
      </Dialog>
    </div>
  );
}
