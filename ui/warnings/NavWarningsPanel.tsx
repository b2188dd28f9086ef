import { MessageSquareWarning } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Panel } from '../core/kit/Panel';
import { setOverlay } from '../core/session/overlays';
import { WarningsList } from './inForce/WarningsList';
import { nav } from './texts';

/** The warnings in force, and the decoder of NAVTEX messages. */
export function NavWarningsPanel() {
  const t = useText();
  const close = () => {
    setOverlay('showNavWarnings', false);
    setOverlay('showNavtex', false);
  };
  return (
    <Panel icon={MessageSquareWarning} title={t(nav.navWarnings)} width={384} onClose={close}>
      <WarningsList />
    </Panel>
  );
}
