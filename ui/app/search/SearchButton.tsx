import { Search } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Boundary, ButtonFailed } from '../../core/kit/Boundary';
import { IconButton } from '../../core/kit/IconButton';
import { lazyView } from '../../core/kit/lazyView';
import { collectTyped, takeTyped } from '../../core/kit/typeAhead';
import { nav } from '../texts';

/** Mounted before it is opened: Mantine restores the focus on closing only if it has seen the dialog open. */
const SearchDialog = lazyView(async () => (await import('./SearchDialog')).SearchDialog);

/** The button that opens the search. Ctrl+K does the same. */
export function SearchButton() {
  const t = useText();
  const [isOpen, setOpen] = useState(false);
  const [openings, setOpenings] = useState(0); // each one gets a new, empty search field
  const open = () => {
    if (isOpen) return;
    collectTyped(); // keeps the keys that are pressed until the dialog has loaded
    setOpen(true);
    setOpenings(openings + 1);
  };
  const close = () => {
    takeTyped(); // drops the keys that were pressed before the dialog had loaded
    setOpen(false);
  };
  const openByKey = useEffectEvent(open);
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      const isShortcut =
        (event.ctrlKey || event.metaKey) && !event.shiftKey && event.key.toLowerCase() === 'k';
      if (!isShortcut) return;
      event.preventDefault();
      openByKey();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, []);
  return (
    <div data-tour="tour-search-bar">
      <IconButton
        icon={Search}
        label={t(nav.search)}
        size={40}
        iconSize={20}
        aria-haspopup="dialog"
        onClick={open}
      />
      <Boundary failed={ButtonFailed}>
        <SearchDialog isOpen={isOpen} openings={openings} close={close} />
      </Boundary>
    </div>
  );
}
