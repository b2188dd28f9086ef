import { useText } from '../../core/i18n/texts';
import { Boundary } from '../../core/kit/Boundary';
import { Dialog } from '../../core/kit/Dialog';
import { lazyView } from '../../core/kit/lazyView';
import { nav } from '../texts';

const SmartSearchBox = lazyView<{ onChosen: () => void }>(
  async () => (await import('./SmartSearchBox')).SmartSearchBox,
);

export function SearchDialog({ isOpen, close }: { isOpen: boolean; close: () => void }) {
  const t = useText();
  return (
    <Dialog opened={isOpen} onClose={close} title={t(nav.search)} size={480} centered={false}>
      <Boundary>
        <SmartSearchBox onChosen={close} />
      </Boundary>
    </Dialog>
  );
}
