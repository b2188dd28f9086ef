import { Gauge } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton, Light } from '../../core/kit/IconButton';
import { useInstruments } from '../signalk/useInstruments';
import { instruments } from './instrumentTexts';
import { toggleInstruments, useInstrumentBar } from './useInstrumentBar';

/** The button that opens and closes the instrument bar. A light shows that the boat's instruments are connected. */
export function InstrumentsButton() {
  const t = useText();
  const isOpen = useInstrumentBar((s) => s.isOpen);
  const isLive = useInstruments((s) => s.status === 'connected');
  return (
    <IconButton
      icon={Gauge}
      label={t(instruments.toggle)}
      size={40}
      iconSize={20}
      aria-pressed={isOpen}
      onClick={toggleInstruments}
    >
      {isLive && <Light colour="var(--good)" />}
    </IconButton>
  );
}
