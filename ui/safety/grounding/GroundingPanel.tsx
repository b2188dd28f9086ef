/*
 * Shows whether the boat may be aground, and lets the user change the margin and switch the
 * detection on or off. State and settings live in the store of `useGroundingDetection`; the
 * controls write to it, and `Refloat` reads the margin from there, so moving the slider changes
 * the plan without passing a prop. `Status` takes the place of the warning and the plan while
 * nothing is detected.
 */
import { Button, Slider, Switch } from '@mantine/core';
import { Ship } from 'lucide-react';
import { alarm } from '../../core/alarm/texts';
import { formatElapsed } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { PanelHelp } from '../../core/kit/PanelHelp';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { positionNow, useBoat } from '../../core/session/useBoat';
import { useAnchorAlarm } from '../anchor/useAnchorAlarm';
import styles from '../safety.module.css';
import { safetyHelp } from '../safetyTexts';
import { groundingPanel } from './groundingTexts';
import { Refloat } from './Refloat';
import { dismiss, updateSettings, useGroundingDetection } from './useGroundingDetection';

/**
 * The settings of the grounding detection and its state. After a suspected grounding, also the time at which the
 * tide will lift the boat.
 */
export function GroundingPanel() {
  const t = useText();
  const { detected, stop, stationarySec, settings } = useGroundingDetection();
  const isSimulated = useBoat((s) => s.isSimulated);
  // The key on `Refloat` gives each new stop a fresh component. Without it, the tide loaded for
  // the former stop would remain on show until the new request is answered.
  return (
    <div className={styles.panel}>
      <PanelHelp text={safetyHelp.groundingHelp} />
      <div className={styles.head}>
        <Ship size={20} aria-hidden />
        {t(groundingPanel.title)}
      </div>
      {isSimulated && <Notice signal="warn" title={t(alarm.demonstration)} />}
      {detected ? (
        <>
          <Notice
            signal="danger"
            title={t(groundingPanel.detected, { time: formatElapsed(stationarySec) })}
            action={<Button onClick={dismiss}>{t(groundingPanel.dismiss)}</Button>}
          />
          {stop && <Refloat key={stop.at} stop={stop} />}
        </>
      ) : (
        <Status />
      )}
      <Switch
        label={t(groundingPanel.enableDetection)}
        checked={settings.enabled}
        onChange={({ currentTarget }) => updateSettings({ enabled: currentTarget.checked })}
      />
      <div className={styles.margin}>
        {t(groundingPanel.safetyMargin)}
        <Slider
          min={0}
          max={1}
          step={0.05}
          label={null}
          thumbLabel={t(groundingPanel.safetyMargin)}
          value={settings.safetyMarginM}
          onChange={(safetyMarginM) => updateSettings({ safetyMarginM })}
        />
        <output>{formatNumber(settings.safetyMarginM, 2)} m</output>
      </div>
    </div>
  );
}

/** One line while no grounding is suspected: watching, standing still, at anchor, off, or without a position. */
function Status() {
  const t = useText();
  // The tick tests the position against the clock again even when the boat sends nothing new, so a
  // lost position is noticed.
  const now = useNow(5000);
  const { settings, stationarySec } = useGroundingDetection();
  // A dragging anchor doesn't count as holding, so the lines further down apply.
  const isAnchored = useAnchorAlarm((s) => s.anchor !== null && !s.isDragging);
  // A speed of 0 is a known speed; only null makes it unknown.
  const isKnown = useBoat((s) => s.speed !== null && positionNow({ newest: s.position }, now) !== null);
  // The order decides, as the first match wins: a detection that is off hides the rest, and a
  // holding anchor comes before an unknown speed.
  if (!settings.enabled) return <p className={styles.soft}>{t(groundingPanel.statusDisabled)}</p>;
  if (isAnchored) return <p className={styles.soft}>{t(groundingPanel.statusAnchored)}</p>;
  if (!isKnown) return <Notice signal="warn">{t(groundingPanel.statusUnknown)}</Notice>;
  // With 45 the line reads "Standing still for 45 s"; with 0 it is the plain monitoring text,
  // which has no place for `sec`.
  const text = stationarySec > 0 ? groundingPanel.statusStationary : groundingPanel.statusMonitoring;
  return <p className={styles.soft}>{t(text, { sec: stationarySec })}</p>;
}
