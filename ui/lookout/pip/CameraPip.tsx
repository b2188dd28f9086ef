/*
 * Shows the camera's video over the chart and keeps the chosen source and size in
 * `cameraPipState`. `CameraPip` owns these choices and a reload counter, and `Stream` turns the
 * detection program's health into a picture or an explanation. The source and the counter form the
 * key of `Stream`, so a change of either mounts it afresh, which forgets an earlier failure and
 * requests the video again. Toolbar, retry button and settings dialog all reload in this way.
 */
import { ActionIcon, Button } from '@mantine/core';
import { RotateCw, Settings } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Dialog } from '../../core/kit/Dialog';
import { IconButton } from '../../core/kit/IconButton';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { CameraForm } from '../camera/CameraForm';
import { DetectorSetUp, useIsInstalled } from '../camera/DetectorSetUp';
import { detectionHost, startDetectionProgram, useDetectionProgram } from '../camera/detectionProgram';
import styles from '../lookout.module.css';
import {
  cameraBlindReasons,
  cameraConfig,
  faults,
  shipDetection,
  cameraWindow as texts,
} from '../lookoutTexts';
import { PictureAge } from '../ships/CameraPicture';
import { watchCamera } from '../ships/lookOut';
import { useShipDetections } from '../ships/useShipDetections';
import {
  CAMERA_PIP_SIZES,
  type CameraPipState,
  cameraPipState,
  nextOf,
  PIP_SOURCES,
  type PipSize,
  type PipSource,
} from './cameraPipState';

const SOURCE_NAMES = {
  annotated: texts.sourceAnnotated,
  panoramic: texts.sourcePanoramic,
  ptz: texts.sourcePtz,
};
/**
 * The order of the keys in the table is the order in which the button steps through them.
 */
const SIZES = Object.keys(CAMERA_PIP_SIZES) as PipSize[];
const SOURCES = Object.keys(PIP_SOURCES) as PipSource[];

/** CSS width. The small and medium sizes leave the middle of the chart free, where the boat is. */
const widthOf = (size: PipSize) =>
  size === 'large'
    ? CAMERA_PIP_SIZES.large.width
    : `clamp(${CAMERA_PIP_SIZES.small.width}px, 50cqw - 260px, ${CAMERA_PIP_SIZES[size].width}px)`;

/** The panel "Camera" over the chart: the camera's video, with buttons for its source and size. */
export function CameraPip() {
  const t = useText();
  const [state, setState] = useState(cameraPipState.read);
  const [reloads, setReloads] = useState(0);
  const reload = () => setReloads(reloads + 1);
  const [isConfiguring, setConfiguring] = useState(false);
  // `watchCamera` is itself the effect, so a function that it returns runs when the panel closes.
  useEffect(watchCamera, []);
  const { size, source } = state;
  const change = (part: Partial<CameraPipState>) => {
    // Starts from the stored record, not from `state`: the panel's place `at` is written there
    // from outside this component, and an old copy would overwrite it.
    const next = { ...cameraPipState.read(), ...part };
    setState(next);
    cameraPipState.write(next);
  };
  // In `widthOf` both bounds are equal for small, so that width is fixed. For medium, a container
  // 1200 px wide gives 600 - 260 = 340 px, kept between the small and medium widths.
  return (
    <div style={{ width: widthOf(size) }}>
      <div className={styles.pipTools}>
        <span>{t(SOURCE_NAMES[source])}</span>
        <LetterButton
          label={t(texts.cycleSource)}
          onClick={() => change({ source: nextOf(SOURCES, source) })}
        >
          {PIP_SOURCES[source]}
        </LetterButton>
        <LetterButton label={t(texts.cycleSize)} onClick={() => change({ size: nextOf(SIZES, size) })}>
          {CAMERA_PIP_SIZES[size].label}
        </LetterButton>
        <IconButton
          icon={Settings}
          size={24}
          label={t(texts.configure)}
          onClick={() => setConfiguring(true)}
        />
        <IconButton icon={RotateCw} size={24} label={t(texts.reload)} onClick={reload} />
      </div>
      <div className={styles.pip}>
        <Stream
          key={`${source} ${reloads}`}
          source={source}
          onConfigure={() => setConfiguring(true)}
          onRetry={reload}
        />
      </div>
      {isConfiguring && (
        <CameraConfigDialog
          onClose={() => {
            setConfiguring(false);
            // The video's address is the same after new settings, so only a new mount requests it
            // again.
            reload();
          }}
        />
      )}
    </div>
  );
}

function LetterButton({
  label,
  onClick,
  children,
}: {
  label: string;
  onClick: () => void;
  children: string;
}) {
  return (
    <Tooltip content={label}>
      <ActionIcon size={24} aria-label={label} onClick={onClick}>
        {children}
      </ActionIcon>
    </Tooltip>
  );
}

/** The camera's video (MJPEG), or why there is none. */
function Stream({
  source,
  onConfigure,
  onRetry,
}: {
  source: PipSource;
  onConfigure: () => void;
  onRetry: () => void;
}) {
  const t = useText();
  const endpoint = useDetectionProgram((s) => s.endpoint);
  // Set when the image fails to load, which also removes the image. It is cleared by a new mount,
  // or by the effect below when `isLost` changes.
  const [hasFailed, setFailed] = useState(false);
  const health = useShipDetections((s) => s.health);
  // A boolean, so that the effect runs when the connection is lost or returns, not at each new
  // health report.
  const isLost = health?.blind === 'lost';
  // biome-ignore lint/correctness/useExhaustiveDependencies: the video is loaded again when a lost camera is back
  useEffect(() => setFailed(false), [isLost]);
  const isInstalled = useIsInstalled();
  // The annotated video is the default and needs no query; `ptz` gives `/mjpeg?channel=ptz`.
  const channel = source === 'annotated' ? '' : `?channel=${source}`;
  // Undefined shows nothing, whereas null shows the offline message. These early returns must stay
  // below the hooks, which React needs in the same order at each render.
  if (health === undefined) return null;
  if (health === null)
    return (
      <NoVideo title={t(texts.serverOffline)}>
        <DetectorSetUp />
        {detectionHost() && isInstalled && (
          <Button onClick={startDetectionProgram}>{t(texts.serverStart)}</Button>
        )}
      </NoVideo>
    );
  const { blind: blindReason } = health;
  if (blindReason === 'noCamera')
    return (
      <NoVideo title={t(texts.notConfigured)}>
        {t(texts.configureHint)}
        <Button onClick={onConfigure}>{t(texts.configure)}</Button>
      </NoVideo>
    );
  if (blindReason === 'connecting') return <NoVideo title={t(cameraBlindReasons.connecting)} />;
  // Checked after `noCamera` and `connecting`, which explain a failed image better. A lost camera
  // whose image hasn't failed keeps its picture, with a notice over it.
  if (hasFailed)
    return (
      <NoVideo title={t(blindReason === 'lost' ? cameraBlindReasons.lost : texts.noStream)}>
        {health.fault && t(faults[health.fault])}
        <Button onClick={onRetry}>{t(texts.retry)}</Button>
      </NoVideo>
    );
  // Only the annotated video marks ships, so only there a notice says that detection is off.
  const hasNotice = blindReason && (blindReason !== 'off' || source === 'annotated');
  return (
    <>
      <div className={styles.picture}>
        <img
          alt={t(SOURCE_NAMES[source])}
          src={`${endpoint}/mjpeg${channel}`}
          onError={() => setFailed(true)}
        />
        {hasNotice && (
          <div className={styles.over}>
            <Notice signal="warn">
              {t(blindReason === 'off' ? shipDetection.off : cameraBlindReasons[blindReason])}
            </Notice>
          </div>
        )}
        <PictureAge hasFrames={source === 'annotated'} />
      </div>
      {health.isDemonstration && <Notice signal="warn">{t(shipDetection.simulated)}</Notice>}
    </>
  );
}

/**
 * The role `status` lets screen readers announce a new reason without interrupting.
 */
function NoVideo({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <div className={styles.pipEmpty} role="status">
      <strong>{title}</strong>
      {children}
    </div>
  );
}

/**
 * Cancelling and finishing the form both call `onClose`, so the caller can't tell them apart.
 */
function CameraConfigDialog({ onClose }: { onClose: () => void }) {
  const t = useText();
  return (
    <Dialog onClose={onClose} title={t(cameraConfig.title)} size={480}>
      <CameraForm onDone={onClose} />
    </Dialog>
  );
}
