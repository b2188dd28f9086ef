import * as v from 'valibot';
import { type Alarm, setAlarm } from '../../core/alarm/alarms';
import { formatNumber } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { type TextLookup, textsIn } from '../../core/i18n/texts';
import { useBoat } from '../../core/session/useBoat';
import { showWay } from '../../core/session/useFlyTo';
import { followOtherWindows, tellOtherWindows } from '../../core/store/smallStore';
import { formatBearing3 } from '../../safety/formats';
import { adoptOwnMmsi } from '../ais/ownMmsi';
import { ais, collision, colregs } from '../texts';
import { CPA_DANGER_NM } from './collision';
import { isLessAble, PAST_KN } from './colregs';
import type { Encounter } from './encounters';

const CPA_ALARM_INTERVAL_MS = 120_000;
/** So long it takes to be sure that a ship at no distance goes with the boat. */
const BESIDE_MS = 120_000;

/** A ship that rings goes on until it passes, or has passed, clearly farther off, so that the alarm doesn't stutter. */
const OVER = 1.2;
const comesNear = ({ cpa, openingKn }: Encounter, rings: boolean) =>
  cpa < (rings ? OVER : 1) * CPA_DANGER_NM && openingKn < (rings ? 2 : 1) * PAST_KN;

export const isDanger = (one: Encounter) => comesNear(one, false) && !one.isFaded;

/** The ships that ring, the soonest first, and when the sailor last silenced each, by the clock that nobody sets. */
let ringing: ReadonlyMap<number, Encounter> = new Map();
const silencedAt = new Map<number, number>();

const isSilenced = (mmsi: number) =>
  performance.now() - (silencedAt.get(mmsi) ?? Number.NEGATIVE_INFINITY) < CPA_ALARM_INTERVAL_MS;

/** As their transponders last told: an alarm goes on with that when nothing more is heard. */
export const ringingShips = () => [...ringing.values()].map(({ reported }) => reported);

const first = () => [...ringing.values()][0];

function showShip() {
  const { position } = useBoat.getState();
  const ship = first();
  if (ship) showWay(position ? [position, ship] : [ship]);
}

function takeForOwn() {
  const ship = first();
  if (!ship) return;
  adoptOwnMmsi(ship.mmsi);
  silence([ship.mmsi]);
}

const show = { label: collision.show, press: showShip };

const COLLISION: Alarm = {
  id: 'collision',
  urgency: 80,
  sound: {
    gain: 0.25,
    tones: [
      [660, 180],
      [0, 20],
      [880, 180],
      [0, 20],
      [660, 180],
      [0, 20],
      [880, 180],
      [0, 620],
    ],
  },
  vibrates: true,
  notification: {
    title: 'Brivanta — Collision Alarm',
    body: '{{name}}: {{cpa}} NM in {{tcpa}} min',
    tag: 'collision-alarm',
  },
  strip: {
    text: collision.danger,
    answer: { label: collision.silence, press: silenceAll },
    help: [show],
  },
};
const PERHAPS_OWN: Alarm = {
  ...COLLISION,
  strip: {
    ...COLLISION.strip,
    text: collision.danger,
    help: [show, { label: collision.isOwn, press: takeForOwn }],
  },
};

const SILENCED = 'silenced-ships-of-brivanta';
const Silenced = v.pipe(v.string(), v.parseJson(), v.object({ ships: v.array(v.number()) }));

/** One that stays in danger rings again two minutes later. */
function silence(ships: readonly number[]) {
  for (const mmsi of ships) silencedAt.set(mmsi, performance.now());
  ringing = new Map([...ringing].filter(([mmsi]) => !ships.includes(mmsi)));
  if (ringing.size === 0) setAlarm(COLLISION, false);
}

/** Those that ring now, in every window of the program. */
function silenceAll() {
  const ships = [...ringing.keys()];
  silence(ships);
  tellOtherWindows(SILENCED, JSON.stringify({ ships, at: Date.now() }));
}

/** Until the answer is called. */
export const followSilencedShips = () =>
  followOtherWindows(SILENCED, (text) => {
    const told = v.safeParse(Silenced, text);
    if (told.success) silence(told.output.ships);
  });

/** Minutes to the closest approach. One that keeps company comes after all that approach. */
const urgency = ({ tcpa, openingKn }: Encounter) => (openingKn < -PAST_KN ? tcpa : 100 + tcpa);

function adviceOf(ship: Encounter, t: TextLookup): string {
  if (!ship.ownAction) return '';
  const action = t(ship.ownAction);
  if (ship.encounterType === 'act-yourself') return action;
  return t(isLessAble(ship) ? colregs.underEngineAdvice : colregs.engineAdvice, { action });
}

/** Whoever watches blindly only lets an alarm go on that stands: the other ship still comes. */
export function ringFor(encounters: readonly Encounter[], isBlind = false) {
  const rings = (one: Encounter) => {
    const rang = ringing.has(one.mmsi);
    return comesNear(one, rang) && (isBlind ? rang : !one.isFaded) && !isSilenced(one.mmsi);
  };
  const dangers = encounters.filter(rings).sort((a, b) => urgency(a) - urgency(b));
  ringing = new Map(dangers.map((one) => [one.mmsi, one]));
  const [ship] = dangers;
  if (!ship) return setAlarm(COLLISION, false);
  const t = textsIn(contentLanguage());
  const more = dangers.length > 1 ? ` (${t(collision.others, { count: dangers.length - 1 })})` : '';
  const cpa = formatNumber(ship.cpa, 2);
  const isPerhapsOwn = ship.besideSince !== null && Date.now() - ship.besideSince > BESIDE_MS;
  setAlarm(isPerhapsOwn ? PERHAPS_OWN : COLLISION, true, {
    name: (ship.name || `${t(ais.unknown)} ${ship.mmsi}`) + more,
    range: formatNumber(ship.rangeNm, 1),
    bearing: formatBearing3(ship.bearing),
    ...{ cpa, passing: t(ship.passing, { cpa }) },
    tcpa: Math.round(ship.tcpa),
    advice: adviceOf(ship, t),
  });
}

/** What was silenced rings again the next time the sailor switches the watch on. */
export function endRinging() {
  silencedAt.clear();
  ringFor([]);
}
