import { Search } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Boundary, ButtonFailed } from '../../core/kit/Boundary';
import { IconButton } from '../../core/kit/IconButton';
import { lazyView } from '../../core/kit/lazyView';
import { closeSearch, openSearch, useSearchDialog } from '../../core/session/searchDialog';
import { nav } from '../texts';

/** Mounted before it is opened: Mantine restores the focus on closing only if it has seen the dialog open. */
const SearchDialog = lazyView(async () => (await import('./SearchDialog')).SearchDialog);

/** The button that opens the search. Ctrl+K does the same. */
export function SearchButton() {
  const t = useText();
  const { isOpen, openings } = useSearchDialog();
  return (
    <div data-tour="tour-search-bar">
      <IconButton
        icon={Search}
        label={t(nav.search)}
        size={40}
        iconSize={20}
        aria-haspopup="dialog"
        onClick={() => openSearch()}
      />
      <Boundary failed={ButtonFailed}>
        <SearchDialog isOpen={isOpen} openings={openings} close={closeSearch} />
      </Boundary>
    </div>
  );
}
