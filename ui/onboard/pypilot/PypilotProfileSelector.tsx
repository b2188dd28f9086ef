/*
 * Offers the known pilots as cards with a description and a summary of their gains, and reports
 * the chosen one to the caller. It holds no selection of its own: the marked card follows the
 * active pilot passed in, so a choice shows once that value changes.
 */
import { type Text, useText } from '../../core/i18n/texts';
import { Card } from '../../core/kit/lists';
import { Chip } from '../../core/kit/signals';
import styles from '../instruments/instruments.module.css';
import { formatGainSummary } from './format';
import own from './pypilot.module.css';
import { PYPILOT_PILOTS, type PypilotPilot, type PypilotProfiles } from './pypilotState';
import { pypilot } from './pypilotTexts';

/**
 * Typed by pilot, so that adding a pilot without a description fails to compile.
 */
const DESCRIPTIONS: Record<PypilotPilot, Text> = {
  basic: pypilot.profileBasicDesc,
  absolute: pypilot.profileAbsoluteDesc,
  wind: pypilot.profileWindDesc,
};

interface PypilotProfileSelectorProps {
  /**
   * May be null or a name outside the known list. In both cases no card is marked as active.
   */
  activePilot: string | null;
  gains: PypilotProfiles;
  onSetPilot: (pilot: PypilotPilot) => void;
}

/** Chooses the "pilot", which is pypilot's word for a steering algorithm with its gains. */
export function PypilotProfileSelector({ activePilot, gains, onSetPilot }: PypilotProfileSelectorProps) {
  const t = useText();
  return (
    <section className={own.profiles} aria-label={t(pypilot.profiles)}>
      {PYPILOT_PILOTS.map((pilot) => (
        <Card key={pilot} chosen={pilot === activePilot} onChoose={() => onSetPilot(pilot)}>
          <strong>{pilot.toUpperCase()}</strong>{' '}
          {pilot === activePilot && <Chip signal="good">{t(pypilot.active)}</Chip>}
          <div>{t(DESCRIPTIONS[pilot])}</div>
          <span className={styles.soft}>{formatGainSummary(gains[pilot])}</span>
        </Card>
      ))}
    </section>
  );
}
