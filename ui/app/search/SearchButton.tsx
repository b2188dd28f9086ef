import { Search } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Boundary, ButtonFailed } from '../../core/kit/Boundary';
import { IconButton } from '../../core/kit/IconButton';
import { lazyView } from '../../core/kit/lazyView';
import { nav } from '../texts';

/** There before it is opened, so that the focus goes back to where it was. */
const SearchDialog = lazyView(async () => (await import('./SearchDialog')).SearchDialog);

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
      <Boundary failed={ButtonFailed}>
        <SearchDialog isOpen={isOpen} close={() => setOpen(false)} />
      </Boundary>
    </div>
  );
}
