import { useText } from '../../core/i18n/texts';
import { Boundary } from '../../core/kit/Boundary';
import { Dialog } from '../../core/kit/Dialog';
import { lazyView } from '../../core/kit/lazyView';
import { nav } from '../texts';

const SmartSearchBox = lazyView<{ onChosen: () => void }>(
  async () => (await import('./SmartSearchBox')).SmartSearchBox,
);

interface SearchDialogProps {
  isOpen: boolean;
  /** Number of times that it was opened. Each time it gets a new, empty search field, even while the last one is fading out. */
  openings: number;
  close: () => void;
}

export function SearchDialog({ isOpen, openings, close }: SearchDialogProps) {
  const t = useText();
  return (
    <Dialog opened={isOpen} onClose={close} title={t(nav.search)} size={480} centered={false}>
      <Boundary>
        <SmartSearchBox key={openings} onChosen={close} />
      </Boundary>
    </Dialog>
  );
}
