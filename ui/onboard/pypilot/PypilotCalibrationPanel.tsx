/*
 * Shows the reported attitude and compass calibration, and puts a confirmation in front of the
 * command that starts a new calibration. One local flag switches the whole panel between the
 * figures and the question. The start button only raises that flag, and the caller's callback runs
 * when the question is confirmed. Readings come in as props and may be null, in which case a
 * placeholder appears or the part is left out.
 */
import { Button } from '@mantine/core';
import { useState } from 'react';
import { formatCalibrationAge } from '../../core/i18n/durations';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { StateMark } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { autopilot } from '../autopilot/autopilotTexts';
import styles from '../instruments/instruments.module.css';
import own from './pypilot.module.css';
import { pypilot } from './pypilotTexts';

interface PypilotCalibrationPanelProps {
  compassCalibrated: boolean | null;
  /** Seconds. */
  calibrationAge: number | null;
  pitch: number | null;
  roll: number | null;
  heel: number | null;
  onStartCalibration: () => void;
}

/** The tab with the boat's attitude and the compass calibration, which starts after a confirmation. */
export function PypilotCalibrationPanel(props: PypilotCalibrationPanelProps) {
  const { compassCalibrated, calibrationAge, heel, onStartCalibration } = props;
  const t = useText();
  const [isAsking, setAsking] = useState(false);
  // The question replaces the figures instead of covering them, so the start button can't be
  // pressed a second time while it is open. Both answers lower the flag, which brings the figures
  // back.
  if (isAsking) {
    return (
      <div className={styles.question}>
        {t(pypilot.calConfirmMsg)}
        <div className={styles.buttons}>
          <Button
            variant="filled"
            onClick={() => {
              onStartCalibration();
              setAsking(false);
            }}
          >
            {t(pypilot.calStart)}
          </Button>
          <Button onClick={() => setAsking(false)}>{t(autopilot.cancel)}</Button>
        </div>
      </div>
    );
  }
  // Tests for null and not for falsiness, so that a level boat with 0 degrees gets a figure and
  // not the dashes.
  const angleFigure = (label: Text, degrees: number | null) => (
    <div>
      <div className={styles.soft}>{t(label)}</div>
      <strong>{degrees === null ? '---' : `${formatNumber(degrees, 1)}°`}</strong>
    </div>
  );
  return (
    <div className={styles.side}>
      <div>
        <strong>{t(pypilot.calibration)}</strong>
        <div>
          {compassCalibrated === null ? (
            '---'
          ) : (
            <StateMark condition={compassCalibrated ? 'connected' : 'warning'}>
              {t(compassCalibrated ? pypilot.calGood : pypilot.calNeeded)}
            </StateMark>
          )}
        </div>
        {calibrationAge !== null && (
          <span className={styles.soft}>
            {t(pypilot.calAge)}
            {t(common.colon)} {formatCalibrationAge(calibrationAge)}
          </span>
        )}
      </div>
      {angleFigure(pypilot.pitch, props.pitch)}
      {angleFigure(pypilot.roll, props.roll)}
      {angleFigure(pypilot.heel, heel)}
      {heel !== null && <HeeledHull heel={heel} />}
      <Button onClick={() => setAsking(true)}>{t(pypilot.calStartBtn)}</Button>
    </div>
  );
}

/** Drawing of the heeled boat from behind, with the horizon. */
function HeeledHull({ heel }: { heel: number }) {
  // The origin of the view box lies on the horizon and is the point the hull turns about. Positive
  // angles turn clockwise in SVG, so a heel of 10 becomes rotate(-10) and the top of the mast
  // leans to the left.
  return (
    <svg className={own.hull} width="64" height="64" viewBox="-32 -40 64 64" aria-hidden="true">
      <line className={own.horizon} x1="-32" x2="32" />
      <g transform={`rotate(${-heel})`}>
        <path d="M-16-4H16Q12 12 0 14Q-12 12-16-4Z" />
        <line y1="-4" y2="-38" />
      </g>
    </svg>
  );
}
