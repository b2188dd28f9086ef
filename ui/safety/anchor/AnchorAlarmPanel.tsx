import { ActionIcon, Button, Checkbox, NumberInput } from '@mantine/core';
import { BellOff } from 'lucide-react';
import { useState } from 'react';
import { alarm } from '../../core/alarm/texts';
import { formatPosition } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import kit from '../../core/kit/kit.module.css';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import { desktopBridge } from '../../core/net/desktopBridge';
import { type BoatPosition, finePosition, positionNow, useBoat } from '../../core/session/useBoat';
import { showPlace } from '../../core/session/useFlyTo';
import { distanceStep, useInSight } from '../../core/session/useInSight';
import { isFixTold } from '../../onboard/signalk/receiverFix';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { formatClockTime, formatShortDistance } from '../formats';
import { anchorAlarm } from '../texts';
import styles from './anchor.module.css';
import { circleZoom, type DroppedAnchor, holdOf, RADIUS_M, typedRadius } from './anchorWatch';
import {
  dropAnchor,
  positionToAnchorAt,
  setRadius,
  silence,
  useAnchorAlarm,
  weighAnchor,
} from './useAnchorAlarm';

/** Sets the anchor watch, and shows how the boat lies. */
export function AnchorAlarmPanel() {
  const t = useText();
  const anchor = useAnchorAlarm((s) => s.anchor);
  const isSimulated = useBoat((s) => s.isSimulated);
  const boat = useBoat((s) => s.newest);
  const drift = useAnchorAlarm((s) => distanceStep(s.currentDistance ?? 0));
  useInSight([useAnchorPlace(), boat], drift);
  return (
    <div className={styles.panel}>
      {isSimulated && <Notice signal="warn" title={t(alarm.demonstration)} />}
      {anchor ? <Watch key={anchor.droppedAt} anchor={anchor} /> : <Setting />}
      <FixCaution />
      {!desktopBridge() && <small>{t(anchorAlarm.keepInFront)}</small>}
    </div>
  );
}

/** Such a receiver may repeat its last place for ever, and the anchor seem to hold. */
function FixCaution() {
  const t = useText();
  const isFromInstruments = useBoat((s) => s.newest?.source === 'instruments' && !s.isSimulated);
  const isTold = useInstruments(({ data }) => data === null || isFixTold(data));
  return isFromInstruments && !isTold && <Notice signal="warn">{t(anchorAlarm.fixNotTold)}</Notice>;
}

/** The anchor, or the boat that is about to drop it. */
function useAnchorPlace() {
  const anchor = useAnchorAlarm((s) => s.anchor);
  const boat = useBoat((s) => s.newest);
  return anchor ? { lat: anchor.latitude, lng: anchor.longitude } : boat;
}

function Watch({ anchor }: { anchor: DroppedAnchor }) {
  const t = useText();
  const language = useContentLanguage();
  const { currentDistance, maxDistance, isDragging, isLost, isSeen } = useAnchorAlarm();
  return (
    <>
      <div className={styles.status}>
        <Status />
      </div>
      {currentDistance !== null && (
        <Figures
          underWay
          figures={[
            {
              label: t(anchorAlarm.distance),
              value: isSeen ? formatShortDistance(currentDistance) : null,
              scale: isDragging ? 'var(--danger)' : undefined,
            },
            { label: t(anchorAlarm.maxDist), value: formatShortDistance(maxDistance) },
          ]}
        />
      )}
      <div className={styles.place}>
        <span>{formatPosition(anchor.latitude, anchor.longitude)}</span>
        <span>
          {t(anchorAlarm.since)} {formatClockTime(anchor.droppedAt, language)}
        </span>
      </div>
      <RadiusField radius={anchor.radius} onLeave={setRadius} />
      <div className={`${styles.fields} ${kit.inReach}`}>
        <Button size="lg" onClick={weighAnchor}>
          {t(anchorAlarm.weigh)}
        </Button>
        {(isDragging || isLost) && (
          <Tooltip content={t(alarm.silence)}>
            <ActionIcon
              size={50}
              variant="default"
              style={{ flex: 'none' }}
              aria-label={t(alarm.silence)}
              onClick={silence}
            >
              <BellOff size={20} />
            </ActionIcon>
          </Tooltip>
        )}
      </div>
    </>
  );
}

function Status() {
  const t = useText();
  const hold = useAnchorAlarm(holdOf);
  const seconds = useAnchorAlarm(({ unseenMs }) => Math.round(unseenMs / 1000));
  if (hold === 'unseen') return <Notice signal="warn" title={t(anchorAlarm.noPositionFor, { seconds })} />;
  return <Notice signal={hold === 'holds' ? 'good' : 'danger'} title={t(STATUS[hold])} />;
}

const STATUS = { holds: anchorAlarm.holding, drags: anchorAlarm.dragging, lost: anchorAlarm.lost };

/** Takes what was typed once the sailor leaves the field. */
function RadiusField({ radius, onLeave }: { radius: number; onLeave: (metres: number) => void }) {
  const t = useText();
  const [typed, setTyped] = useState<number | string>(Math.round(radius));
  const leave = () => {
    if (typed === Math.round(radius)) return; // a computed radius keeps its decimals
    setTyped(typedRadius(typed));
    onLeave(typedRadius(typed));
  };
  return (
    <NumberInput
      label={t(anchorAlarm.radius)}
      suffix=" m"
      min={RADIUS_M.min}
      max={RADIUS_M.max}
      step={RADIUS_M.step}
      clampBehavior="none"
      allowNegative={false}
      value={typed}
      onChange={setTyped}
      onBlur={leave}
      onKeyDown={({ key }) => key === 'Enter' && leave()}
    />
  );
}

/** How far the chain lets the boat swing. */
const CHAIN_FIELDS = [
  { key: 'chain', min: 5, max: 200, step: 1, hint: 40 },
  { key: 'depth', min: 0, max: 100, step: 0.5, hint: 5 },
  { key: 'tidal', min: 0, max: 15, step: 0.5, hint: 2 },
] as const;

function Setting() {
  const t = useText();
  const position = useBoat((s) => s.newest);
  const [radius, keepRadius] = useState<number>(RADIUS_M.first);
  const [hasChain, setHasChain] = useState(false);
  const [typed, setTyped] = useState<Partial<Record<(typeof CHAIN_FIELDS)[number]['key'], number | string>>>(
    {},
  );
  const [state, setState] = useState<'ready' | 'looking' | 'not set'>('ready');
  const drop = async () => {
    setState('looking');
    const at = await positionToAnchorAt();
    if (!at) {
      setState('not set');
      return;
    }
    const [chain = 0, depth = 0, tidal = 0] = CHAIN_FIELDS.map(({ key }) => Number(typed[key]) || 0);
    if (hasChain && chain > 0) dropAnchor(at.lat, at.lng, radius, chain, depth, tidal);
    else dropAnchor(at.lat, at.lng, radius);
    showPlace(at.lat, at.lng, circleZoom(useAnchorAlarm.getState().anchor?.radius ?? radius));
  };
  return (
    <>
      <RadiusField radius={radius} onLeave={keepRadius} />
      <Checkbox
        label={t(anchorAlarm.swingCircle)}
        checked={hasChain}
        onChange={({ currentTarget }) => setHasChain(currentTarget.checked)}
      />
      {hasChain && (
        <div className={styles.fields}>
          {CHAIN_FIELDS.map(({ key, hint, ...limits }) => (
            <NumberInput
              key={key}
              label={t(anchorAlarm[key])}
              suffix=" m"
              placeholder={String(hint)}
              allowNegative={false}
              {...limits}
              value={typed[key] ?? ''}
              onChange={(value) => setTyped({ ...typed, [key]: value })}
            />
          ))}
        </div>
      )}
      {state === 'not set' && <Notice signal="danger" title={t(anchorAlarm.notSet)} />}
      <PositionCaution position={position} />
      <div className={`${styles.fields} ${kit.inReach}`}>
        <Button size="lg" variant="filled" color="blue" loading={state === 'looking'} onClick={drop}>
          {t(anchorAlarm.drop)}
        </Button>
      </div>
    </>
  );
}

/** Why no watch can be set here now. */
function PositionCaution({ position }: { position: BoatPosition | null }) {
  const t = useText();
  const now = useNow(5000);
  const newest = positionNow({ newest: position }, now);
  if (!newest) return <Notice signal="warn">{t(anchorAlarm.noPosition)}</Notice>;
  if (finePosition({ newest }, now)) return null;
  const accuracy = formatShortDistance(newest.accuracyM ?? 0);
  return <Notice signal="warn">{t(anchorAlarm.coarse, { accuracy })}</Notice>;
}
