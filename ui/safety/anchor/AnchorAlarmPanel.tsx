/*
 * Switches between two views, depending on whether the store holds an anchor: a form that drops
 * one at the boat's position, or the running watch with its state, distances and buttons. The form
 * keeps its input locally and hands it to the store only when the anchor is dropped; from then on
 * the store's figures are displayed, and a changed radius goes back to it. Both views share one
 * radius field, which works on its own copy of the radius until the sailor commits it.
 */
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
import { reportsFixQuality } from '../../onboard/signalk/receiverFix';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { formatClockTime, formatShortDistance } from '../formats';
import { anchorAlarm } from '../texts';
import { useNoPositionReason } from '../useNoPositionReason';
import styles from './anchor.module.css';
import {
  anchorWatchState,
  circleZoom,
  type DroppedAnchor,
  isDragConfirmed,
  RADIUS_M,
  swingRadius,
  typedRadius,
} from './anchorWatch';
import {
  dropAnchor,
  positionToAnchorAt,
  setRadius,
  silence,
  useAnchorAlarm,
  weighAnchor,
} from './useAnchorAlarm';

/** The panel over the chart in which the sailor sets the anchor watch and sees the boat's distance from the anchor. */
export function AnchorAlarmPanel() {
  const t = useText();
  const anchor = useAnchorAlarm((s) => s.anchor);
  const isSimulated = useBoat((s) => s.isSimulated);
  const boat = useBoat((s) => s.newest);
  // Selects a step instead of the raw distance, so that the panel needn't render again for every
  // small movement. Before a distance is known, 0 stands in for it.
  const drift = useAnchorAlarm((s) => distanceStep(s.currentDistance ?? 0));
  useInSight([useAnchorPlace(), boat], drift);
  // The key gives each dropped anchor its own RunningWatch. Without it, an anchor that directly
  // replaced another would leave the old radius in the field, which copies it only when mounted.
  return (
    <div className={styles.panel}>
      {isSimulated && <Notice signal="warn" title={t(alarm.demonstration)} />}
      {anchor ? <RunningWatch key={anchor.droppedAt} anchor={anchor} /> : <AnchorForm />}
      <FixCaution />
      {!desktopBridge() && <small>{t(anchorAlarm.keepInFront)}</small>}
    </div>
  );
}

/**
 * Warns that the GPS receiver doesn't report whether it has a fix. Without one it may repeat its last position, so that
 * a dragging anchor seems to hold.
 */
function FixCaution() {
  const t = useText();
  const isFromInstruments = useBoat((s) => s.newest?.source === 'instruments' && !s.isSimulated);
  // Without instrument data there is nothing to judge, so null counts as reported and no warning
  // appears.
  const isFixReported = useInstruments(({ data }) => data === null || reportsFixQuality(data));
  return (
    isFromInstruments && !isFixReported && <Notice signal="warn">{t(anchorAlarm.fixNotReported)}</Notice>
  );
}

/** The anchor's position; before one is set, the boat's. */
function useAnchorPlace() {
  const anchor = useAnchorAlarm((s) => s.anchor);
  const boat = useBoat((s) => s.newest);
  return anchor ? { lat: anchor.latitude, lng: anchor.longitude } : boat;
}

/** The panel while an anchor is set: state, distance, and the buttons that weigh the anchor and silence the alarm. */
function RunningWatch({ anchor }: { anchor: DroppedAnchor }) {
  const t = useText();
  const language = useContentLanguage();
  const watch = useAnchorAlarm();
  const { currentDistance, maxDistance, isDragging, isLost, isSeen } = watch;
  // The distance turns red as soon as isDragging is set, whereas the silence button waits until
  // the drag is confirmed or the position lost. While the boat isn't seen, the current distance is
  // passed as null, so that an old figure doesn't pass for a current one; the greatest distance
  // stays.
  return (
    <>
      <div className={styles.status}>
        <Status />
      </div>
      {currentDistance !== null && (
        <Figures
          underWay // large enough to be read from the helm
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
      <RadiusField radius={anchor.radius} onCommit={setRadius} />
      <div className={`${styles.fields} ${kit.inReach}`}>
        <Button size="lg" px="xs" miw="min-content" onClick={weighAnchor}>
          {t(anchorAlarm.weigh)}
        </Button>
        {(isDragConfirmed(watch) || isLost) && (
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
  const watchState = useAnchorAlarm(anchorWatchState);
  // Rounded inside the selector, so that the component renders again only when the displayed
  // second changes: 12,400 ms gives 12.
  const seconds = useAnchorAlarm(({ unseenMs }) => Math.round(unseenMs / 1000));
  // This state needs the number of seconds in its title and therefore has no entry in STATUS.
  // Returning here also narrows the type, so that the lookup below is complete.
  if (watchState === 'unseen')
    return <Notice signal="warn" title={t(anchorAlarm.noPositionFor, { seconds })} />;
  return <Notice signal={watchState === 'holds' ? 'good' : 'danger'} title={t(STATUS[watchState])} />;
}

const STATUS = { holds: anchorAlarm.holding, drags: anchorAlarm.dragging, lost: anchorAlarm.lost };

interface RadiusFieldProps {
  radius: number;
  /** Called when the sailor leaves the field or presses Enter. Without it the radius can only be read. */
  onCommit?: (metres: number) => void;
}

/** Number field for the alarm radius. */
function RadiusField({ radius, onCommit }: RadiusFieldProps) {
  const t = useText();
  // The radius is read only on mounting; a later change of the prop doesn't reach the field. A
  // caller whose radius can change from outside must therefore give the field a new key.
  const [typed, setTyped] = useState<number | string>(Math.round(radius));
  const commit = () => {
    if (typed === Math.round(radius)) return; // unchanged: a radius computed from the chain keeps its decimals
    // The field doesn't clamp what is typed, so the input passes through typedRadius here. Field
    // and caller get the same result and can't disagree.
    setTyped(typedRadius(typed));
    onCommit?.(typedRadius(typed));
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
      readOnly={!onCommit}
      value={typed}
      onChange={setTyped}
      onBlur={commit}
      onKeyDown={({ key }) => key === 'Enter' && commit()}
    />
  );
}

/** The fields from which the swing radius is computed, in metres. */
const CHAIN_FIELDS = [
  { key: 'chain', min: 5, max: 200, step: 1, hint: 40 },
  { key: 'depth', min: 0, max: 100, step: 0.5, hint: 5 },
  { key: 'tidal', min: 0, max: 15, step: 0.5, hint: 2 },
] as const;
/**
 * Derived from the list, so a new entry there also becomes a valid key of the form's input. The
 * list's order matters too: AnchorForm takes the numbers out by position.
 */
type ChainField = (typeof CHAIN_FIELDS)[number]['key'];

/**
 * Form that starts the watch at the boat's position, with a typed radius or one computed from the length of the chain.
 */
function AnchorForm() {
  const t = useText();
  const position = useBoat((s) => s.newest);
  // Kept apart from the computed radius, so the typed one is still there when the sailor unticks
  // the chain.
  const [radius, changeRadius] = useState<number>(RADIUS_M.initial);
  const [hasChain, setHasChain] = useState(false);
  const [typed, setTyped] = useState<Partial<Record<ChainField, number | string>>>({});
  const [state, setState] = useState<'ready' | 'looking' | 'not set'>('ready');
  const loa = usePolarSelection((s) => activePolar(s)?.boatSpecs?.loa);
  // Empty or unreadable input becomes 0: with 40 typed for the chain and nothing else, the result
  // is 40, 0, 0.
  const [chain = 0, depth = 0, tidal = 0] = CHAIN_FIELDS.map(({ key }) => Number(typed[key]) || 0);
  // Ticking the box isn't enough. Until a chain length above 0 is entered, the typed radius stays
  // in force, and a line under the fields says so.
  const usesChain = hasChain && chain > 0;
  // Rounded for display only; dropAnchor receives the measurements themselves, not this figure.
  const chainRadius = Math.round(swingRadius(chain, depth, tidal, loa));
  const drop = async () => {
    // Keeps the button loading while the position is awaited, which prevents a second drop.
    // Success doesn't reset it, because the panel replaces this form once the store holds an
    // anchor.
    setState('looking');
    const anchorPosition = await positionToAnchorAt();
    // Without a position nothing is stored: the form stays with its input, shows that no anchor is
    // set, and the sailor can try again.
    if (!anchorPosition) {
      setState('not set');
      return;
    }
    const { lat, lng } = anchorPosition;
    if (usesChain) dropAnchor(lat, lng, radius, chain, depth, tidal, loa);
    else dropAnchor(lat, lng, radius);
    // Must follow dropAnchor, since it reads the stored radius, which may differ from the typed
    // one when the chain is used. The store is asked directly because this closure still sees the
    // values from before the drop.
    showPlace(lat, lng, circleZoom(useAnchorAlarm.getState().anchor?.radius ?? radius));
  };
  // The computed field has no onCommit and is therefore read-only. Its key remounts it whenever
  // the result changes; otherwise it would keep showing the first radius computed.
  return (
    <>
      {usesChain ? (
        <RadiusField key={chainRadius} radius={chainRadius} />
      ) : (
        <RadiusField radius={radius} onCommit={changeRadius} />
      )}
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
              placeholder={t(anchorAlarm.example, { metres: hint })}
              allowNegative={false}
              {...limits}
              value={typed[key] ?? ''}
              onChange={(value) => setTyped({ ...typed, [key]: value })}
            />
          ))}
        </div>
      )}
      {hasChain && !usesChain && <span className={kit.soft}>{t(anchorAlarm.untilChain, { radius })}</span>}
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

/** Warns that no anchor watch can be set now, because the boat's position is unknown or too inaccurate. */
function PositionCaution({ position }: { position: BoatPosition | null }) {
  const t = useText();
  const now = useNow(5000);
  const reason = useNoPositionReason();
  // Judged against the current time, not just on arrival, so a position that was good enough
  // earlier can still lead to a warning.
  const newest = positionNow({ newest: position }, now);
  if (!newest) return <Notice signal="warn">{t(reason ?? anchorAlarm.noPosition)}</Notice>;
  // Reached only with a known position, so what remains is to separate one that is accurate
  // enough, which needs no warning, from a coarse one, whose accuracy is named.
  if (finePosition({ newest }, now)) return null;
  const accuracy = formatShortDistance(newest.accuracyM ?? 0);
  return <Notice signal="warn">{t(anchorAlarm.coarse, { accuracy })}</Notice>;
}
