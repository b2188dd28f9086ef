/*
 * Shows a slider for each gain the selected pilot reports, and a preview of how strongly those
 * gains steer. The outer component deals with an unknown pilot and with one that has no gains,
 * then hands the profile to an editor keyed by pilot. The editor keeps a local draft: dragging
 * changes the draft and the preview, and releasing the slider sends the value.
 */
import { Button, Slider } from '@mantine/core';
import { useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import styles from '../instruments/instruments.module.css';
import { aggressivenessPercent } from './format';
import own from './pypilot.module.css';
import {
  PYPILOT_DEFAULT_GAINS,
  PYPILOT_GAINS,
  type PypilotGain,
  type PypilotGains,
  type PypilotProfiles,
} from './pypilotState';
import { pypilot } from './pypilotTexts';

/**
 * Upper ends of the sliders. All of them start at 0, so these limits set the range that can be
 * chosen here.
 */
const MAX_GAINS: PypilotGains = { P: 5, I: 2, D: 3, DD: 2, PR: 1, FF: 3 };

type SetGain = (pilot: string, gain: PypilotGain, value: number) => void;

interface PypilotGainsEditorProps {
  pilot: string | null;
  gains: PypilotProfiles;
  onSetGain: SetGain;
}

/**
 * Sliders for the PID gains of the selected "pilot", which is pypilot's word for a steering algorithm. Those of some pilots can
 * only be set on the autopilot itself.
 */
export function PypilotGainsEditor({ pilot, gains, onSetGain }: PypilotGainsEditorProps) {
  const t = useText();
  if (pilot === null) return '---';
  // The pilot's name is free text from the autopilot and may not be among the known profiles. Such
  // a pilot gets an empty profile and so the same message as a known one without gains.
  const profile = pilot in gains ? gains[pilot as keyof PypilotProfiles] : {};
  if (Object.keys(profile).length === 0) return t(pypilot.noGains, { pilot });
  // The key remounts the editor when another pilot is selected. Without it the draft of the
  // previous pilot would stay and hide the new pilot's gains.
  return <ProfileEditor key={pilot} pilot={pilot} profile={profile} onSetGain={onSetGain} />;
}

interface ProfileEditorProps {
  pilot: string;
  profile: Partial<PypilotGains>;
  onSetGain: SetGain;
}

/**
 * Judges by the sum of P and D, counting a missing gain as 0. For example, P 0.3 and D 0.1 give
 * 0.4, which is gentle. Sums of exactly 0.5 and 2 are both moderate.
 */
function strengthText({ P = 0, D = 0 }: Partial<PypilotGains>): Text {
  if (P + D < 0.5) return pypilot.gentle;
  return P + D > 2 ? pypilot.aggressive : pypilot.moderate;
}

/** Edits a copy, so that the autopilot's reports don't move a slider under the finger. Sends a gain when its slider is released. */
function ProfileEditor({ pilot, profile, onSetGain }: ProfileEditorProps) {
  const t = useText();
  const [draft, setDraft] = useState(profile);
  // The draft takes precedence over the reports. A gain that wasn't there when the editor was
  // mounted is filled in from the current profile.
  const shown = { ...profile, ...draft };
  const reported = PYPILOT_GAINS.filter((gain) => gain in profile);
  // Moves the sliders at once, then sends one command per gain. Gains that the pilot doesn't
  // report are not sent.
  const reset = () => {
    setDraft(PYPILOT_DEFAULT_GAINS);
    for (const gain of reported) onSetGain(pilot, gain, PYPILOT_DEFAULT_GAINS[gain]);
  };
  return (
    <div className={styles.side}>
      <div>
        <strong>{t(pypilot.gains)}</strong>
        <div className={styles.soft}>
          {t(pypilot.profile)}
          {t(common.colon)} {pilot}
        </div>
        <Tooltip content={t(pypilot.resetDefaults)} position="top">
          <Button size="xs" onClick={reset}>
            {t(pypilot.reset)}
          </Button>
        </Tooltip>
      </div>
      <div className={own.gains}>
        {reported.map((gain) => (
          <div key={gain} className={own.gain}>
            <span>{gain}</span>
            <Slider
              thumbLabel={gain}
              label={null}
              thumbSize={18}
              min={0}
              max={MAX_GAINS[gain]}
              step={0.01}
              value={shown[gain] ?? 0}
              onChange={(value) => setDraft((current) => ({ ...current, [gain]: value }))}
              onChangeEnd={(value) => onSetGain(pilot, gain, value)}
            />
            <strong>{formatNumber(shown[gain] ?? 0, 2)}</strong>
          </div>
        ))}
      </div>
      <div>
        <strong>{t(pypilot.responsePreview)}</strong>
        <div className={styles.soft}>{t(pypilot.aggressiveness)}</div>
        <div className={`scaled ${styles.chargeTrack}`} style={{ ['--scale' as string]: 'var(--accent)' }}>
          <div style={{ width: `${aggressivenessPercent(shown)}%` }} />
        </div>
        {t(strengthText(shown))}
      </div>
    </div>
  );
}
