/*
 * Shows the list of warnings and the NAVTEX decoder as two tabs of one panel. The outer component
 * derives the first tab from the overlay switches, and the inner one keeps the tab that the user
 * selects after that.
 */
import { MessageSquareWarning, Radio } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../core/i18n/texts';
import { Tabs } from '../core/kit/Tabs';
import { useOverlays } from '../core/session/overlays';
import { useShownWarnings } from './inForce/useShownWarnings';
import { WarningsList } from './inForce/WarningsList';
import { NavtexDecoderView } from './navtex/NavtexDecoderView';
import styles from './warnings.module.css';
import { nav } from './warningsTexts';

/** The panel with the warnings in force and the NAVTEX decoder. It opens at the one whose switch is on. */
export function NavWarningsPanel() {
  // If both switches are on, the warnings win; the decoder comes first only while NAVTEX is on
  // alone.
  const opensDecoder = useOverlays((s) => s.showNavtex && !s.showNavWarnings);
  // useState reads its initial value only on mounting. The key changes with the switches and so
  // mounts the component afresh; without it, an open panel would stay at its old tab. A tab
  // selected by hand lasts until then.
  return <WarningsAndDecoder key={`${opensDecoder}`} first={opensDecoder ? 'decoder' : 'warnings'} />;
}

function WarningsAndDecoder({ first }: { first: 'warnings' | 'decoder' }) {
  const t = useText();
  const [tab, setTab] = useState(first);
  // Read here and not only in the list, because the tab shows the count even while the decoder is
  // open.
  const { filtered } = useShownWarnings();
  return (
    <div className={styles.stack}>
      <Tabs
        level="words"
        label={t(nav.tabs)}
        selected={tab}
        onSelect={setTab}
        tabs={[
          {
            id: 'warnings',
            icon: MessageSquareWarning,
            label: t(nav.tabWarnings),
            short: `${t(nav.tabWarnings)} (${filtered.length})`,
          },
          { id: 'decoder', icon: Radio, label: t(nav.tabDecoder) },
        ]}
      />
      {tab === 'warnings' ? <WarningsList /> : <NavtexDecoderView />}
    </div>
  );
}
