import { Button, Checkbox, Group, NumberInput, PasswordInput, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { MOST_CONFIDENCE } from '../../../common/shipDetection';
import { type Message, useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { reportProblem } from '../../core/store/problems';
import styles from '../lookout.module.css';
import { faults, cameraConfig as texts } from '../lookoutTexts';
import { connectCamera } from '../ships/lookOut';
import { useShipDetections } from '../ships/useShipDetections';
import type { Camera } from './cameraConfig';

const NO_CAMERA: Camera = {
  host: '',
  port: 80,
  username: '',
  viewAngleDeg: null,
  confidenceThreshold: 0.4,
  autoTrack: true,
};

const numberOr = <T,>(typed: string | number, otherwise: T) => Number(typed) || otherwise;

/** What opens it may stand far below. */
const bringIntoSight = (form: HTMLFormElement | null) => form?.scrollIntoView({ block: 'nearest' });

/** Where the camera is, and what it sees. It is kept once a picture has come. */
export function CameraForm({ onDone }: { onDone: () => void }) {
  const t = useText();
  const kept = useShipDetections((s) => s.camera);
  const isAsked = useShipDetections((s) => s.health?.fault === 'passwordNeeded');
  const [camera, setCamera] = useState(kept ?? NO_CAMERA);
  const [password, setPassword] = useState('');
  const [isTrying, setTrying] = useState(false);
  const [failure, setFailure] = useState<Message | null>(null);
  const change = (part: Partial<Camera>) => {
    setFailure(null);
    setCamera({ ...camera, ...part });
  };
  async function connect(event: FormEvent) {
    event.preventDefault();
    setTrying(true);
    setFailure(null);
    const answer = await connectCamera({ ...camera, password });
    setTrying(false);
    if (!answer.isAccepted) {
      const { fault, error } = answer;
      if (!fault) return setFailure(error || { text: faults.noAnswer });
      const reason = { text: faults[fault] };
      return setFailure(fault === 'unreachable' ? { text: texts.again, values: { reason } } : reason);
    }
    if (answer.isPasswordKept === false) reportProblem({ id: 'camera-password', text: texts.notKept });
    onDone();
  }
  // What ONVIF finds wants a login; a whole stream address may do without.
  const isComplete = camera.host.includes('://') || (camera.host.trim() !== '' && camera.username !== '');
  const isSame = kept?.host === camera.host && kept.username === camera.username;
  const isKept = isSame && camera.username !== '' && !isAsked;
  return (
    <form ref={bringIntoSight} className={styles.form} onSubmit={connect} aria-label={t(texts.title)}>
      <TextInput
        data-autofocus
        label={t(texts.host)}
        description={t(texts.hostHelp)}
        placeholder="192.168.1.64"
        autoComplete="off"
        value={camera.host}
        onChange={({ currentTarget }) => change({ host: currentTarget.value })}
      />
      <div className={styles.fields}>
        <TextInput
          label={t(texts.username)}
          autoComplete="off"
          value={camera.username}
          onChange={({ currentTarget }) => change({ username: currentTarget.value })}
        />
        <PasswordInput
          label={t(texts.password)}
          autoComplete="off"
          placeholder={isKept ? t(texts.passwordKept) : undefined}
          value={password}
          onChange={({ currentTarget }) => {
            setFailure(null);
            setPassword(currentTarget.value);
          }}
        />
        <NumberInput
          label={t(texts.port)}
          min={1}
          max={65535}
          allowDecimal={false}
          value={camera.port}
          onChange={(typed) => change({ port: numberOr(typed, 80) })}
        />
        <NumberInput
          label={t(texts.confidence)}
          description={t(texts.confidenceHelp)}
          min={0.1}
          max={MOST_CONFIDENCE}
          step={0.05}
          value={camera.confidenceThreshold}
          onChange={(typed) => change({ confidenceThreshold: numberOr(typed, 0.4) })}
        />
      </div>
      <NumberInput
        label={t(texts.angle)}
        description={t(texts.angleHelp)}
        min={5}
        max={170}
        suffix="°"
        value={camera.viewAngleDeg ?? ''}
        onChange={(typed) => change({ viewAngleDeg: numberOr(typed, null) })}
      />
      <Checkbox
        label={t(texts.autoTrack)}
        description={t(texts.autoTrackHelp)}
        checked={camera.autoTrack}
        onChange={({ currentTarget }) => change({ autoTrack: currentTarget.checked })}
      />
      {failure && (
        <Notice signal="danger" title={t(texts.connectFailed)}>
          {t(failure)}
        </Notice>
      )}
      <Group justify="flex-end" gap="sm">
        <Button onClick={onDone}>{t(common.cancel)}</Button>
        <Button type="submit" variant="filled" loading={isTrying} disabled={!isComplete}>
          {t(texts.connect)}
        </Button>
      </Group>
      <p className={styles.soft}>{t(texts.note)}</p>
    </form>
  );
}
