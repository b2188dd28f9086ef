/*
 * Lets the user enter a camera's address, login and detection settings, and tries to connect with
 * them. The form keeps a draft that starts from the saved camera; the fields report partial
 * changes, which are merged into it. On submit the whole draft goes to connectCamera. A refusal is
 * turned into a message and leaves the form open with its values, while success ends with onDone.
 */
import { Button, Checkbox, Group, NumberInput, PasswordInput, TextInput } from '@mantine/core';
import { type FormEvent, useState } from 'react';
import { MAX_CONFIDENCE } from '../../../common/shipDetection';
import { type Message, useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { common } from '../../core/kit/texts';
import { reportProblem } from '../../core/store/problems';
import styles from '../lookout.module.css';
import { faults, cameraConfig as texts } from '../lookoutTexts';
import { connectCamera } from '../ships/lookOut';
import { useShipDetections } from '../ships/useShipDetections';
import type { Camera } from './cameraConfig';
import type { CameraResult } from './detectionService';

/**
 * The password is kept apart from Camera, so a saved camera never brings one along and the draft
 * has to add it.
 */
type Config = Camera & { password: string };

/**
 * Draft for the first set-up, when no camera is saved. A null view angle means that none was
 * entered.
 */
const NO_CAMERA: Camera = {
  host: '',
  port: 80,
  username: '',
  viewAngleDeg: null,
  confidenceThreshold: 0.4,
  autoTrack: true,
};

/**
 * An emptied number field yields an empty string, which Number turns into 0, so the fallback
 * applies: '' gives 80 for the port, '8080' gives 8080. A typed 0 or text that isn't a number
 * falls back as well.
 */
const numberOr = <T,>(typed: string | number, fallback: T) => Number(typed) || fallback;

/** Scrolls to the form, because the button that opened it may be far below. */
const scrollIntoView = (form: HTMLFormElement | null) => form?.scrollIntoView({ block: 'nearest' });

/** Form that connects a camera. The settings are saved once the first image has arrived. */
export function CameraForm({ onDone }: { onDone: () => void }) {
  const t = useText();
  const savedCamera = useShipDetections((s) => s.camera);
  const isPasswordNeeded = useShipDetections((s) => s.health?.fault === 'passwordNeeded');
  // The saved camera is read for the first render only, so a later change in the store doesn't
  // overwrite what is being typed. The password starts empty even if one is saved.
  const [config, setConfig] = useState<Config>({ ...(savedCamera ?? NO_CAMERA), password: '' });
  const [isTrying, setTrying] = useState(false);
  const [failure, setFailure] = useState<Message | null>(null);
  async function connect(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    setTrying(true);
    setFailure(null);
    const result = await connectCamera(config);
    setTrying(false);
    if (!result.isAccepted) return setFailure(failureText(result));
    // The camera is connected at this point, so a password that wasn't kept doesn't count as a
    // failure. It is reported outside the form's own state, because onDone follows at once. The
    // comparison with false leaves out results that don't say whether it was kept.
    if (result.isPasswordKept === false) reportProblem({ id: 'camera-password', text: texts.notKept });
    onDone();
  }
  const { host, username } = config;
  // ONVIF, the usual protocol of cameras, needs a login to find the stream. A complete stream address may work without a login.
  const isComplete = host.includes('://') || (host.trim() !== '' && username !== '');
  // Follows the draft: once the host or username differs from the saved one, the hint that the
  // password is kept disappears. Without a saved camera the first comparison is already false.
  const isSameLogin = savedCamera?.host === host && savedCamera.username === username;
  return (
    <form ref={scrollIntoView} className={styles.form} onSubmit={connect} aria-label={t(texts.title)}>
      <CameraFields
        config={config}
        isPasswordSaved={isSameLogin && username !== '' && !isPasswordNeeded}
        onChange={(part) => {
          // A failure belongs to the values that were tried, so the first edit removes it.
          setFailure(null);
          setConfig({ ...config, ...part });
        }}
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

/**
 * Without a fault code, the error that came with the result is shown, or a general text if there
 * is none. An unreachable camera gets a sentence that has the reason nested in it as a value;
 * other faults are shown as they are.
 */
function failureText({ fault, error }: Extract<CameraResult, { isAccepted: false }>): Message {
  if (!fault) return error || { text: faults.noAnswer };
  const reason = { text: faults[fault] };
  return fault === 'unreachable' ? { text: texts.again, values: { reason } } : reason;
}

interface CameraFieldsProps {
  config: Config;
  /**
   * Changes the placeholder of the password field only; its value stays empty.
   */
  isPasswordSaved: boolean;
  onChange: (part: Partial<Config>) => void;
}

/**
 * Keeps no draft of its own: values come from config, and a change goes up as just the part that
 * differs. An empty view angle is shown as '' and reported as null, so the two convert into each
 * other.
 */
function CameraFields({ config, isPasswordSaved, onChange }: CameraFieldsProps) {
  const t = useText();
  return (
    <>
      <TextInput
        data-autofocus
        label={t(texts.host)}
        description={t(texts.hostHelp)}
        placeholder="192.168.1.64"
        autoComplete="off"
        value={config.host}
        onChange={({ currentTarget }) => onChange({ host: currentTarget.value })}
      />
      <div className={styles.fields}>
        <TextInput
          label={t(texts.username)}
          autoComplete="off"
          value={config.username}
          onChange={({ currentTarget }) => onChange({ username: currentTarget.value })}
        />
        <PasswordInput
          label={t(texts.password)}
          autoComplete="off"
          placeholder={isPasswordSaved ? t(texts.passwordKept) : undefined}
          value={config.password}
          onChange={({ currentTarget }) => onChange({ password: currentTarget.value })}
        />
        <NumberInput
          label={t(texts.port)}
          min={1}
          max={65535}
          allowDecimal={false}
          value={config.port}
          onChange={(typed) => onChange({ port: numberOr(typed, 80) })}
        />
        <NumberInput
          label={t(texts.confidence)}
          description={t(texts.confidenceHelp)}
          min={0.1}
          max={MAX_CONFIDENCE}
          step={0.05}
          value={config.confidenceThreshold}
          onChange={(typed) => onChange({ confidenceThreshold: numberOr(typed, 0.4) })}
        />
      </div>
      <NumberInput
        label={t(texts.angle)}
        description={t(texts.angleHelp)}
        min={5}
        max={170}
        suffix="°"
        value={config.viewAngleDeg ?? ''}
        onChange={(typed) => onChange({ viewAngleDeg: numberOr(typed, null) })}
      />
      <Checkbox
        label={t(texts.autoTrack)}
        description={t(texts.autoTrackHelp)}
        checked={config.autoTrack}
        onChange={({ currentTarget }) => onChange({ autoTrack: currentTarget.checked })}
      />
    </>
  );
}
