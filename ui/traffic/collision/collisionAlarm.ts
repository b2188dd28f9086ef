import * as v from 'valibot';
import { type Alarm, setAlarm, silenceAlarm } from '../../core/alarm/alarms';
import { formatBearing3, formatNumber } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { type TextLookup, textsIn } from '../../core/i18n/texts';
import { useBoat } from '../../core/session/useBoat';
import { showWay } from '../../core/session/useFlyTo';
import { followOtherWindows, tellOtherWindows } from '../../core/store/smallStore';
import { adoptOwnMmsi } from '../ais/ownMmsi';
import { holdAisVessels } from '../ais/useAisVessels';
import { ais, collision, colregs } from '../texts';
import { CPA_DANGER_NM } from './collision';
import { isPerhapsLessAble, PAST_KN } from './colregs';
import { type Encounter, isSoon } from './encounters';

const CPA_ALARM_INTERVAL_MS = 120_000;
/** How long a ship at no distance is watched until it surely goes with the boat. */
const BESIDE_MS = 120_000;

/**
 * A ship that rings goes on until it passes, or has passed, clearly farther off, so that the alarm doesn't stutter: the
 * farther off it still is, the more its figures tremble.
 */
const overNm = ({ tcpa }: Encounter) => (1.2 + tcpa / 100) * CPA_DANGER_NM;
const comesNear = (one: Encounter, rings: boolean) =>
  isSoon(one) && one.cpa < (rings ? overNm(one) : CPA_DANGER_NM) && one.openingKn < (rings ? 2 : 1) * PAST_KN;

export const isDanger = (one: Encounter) => comesNear(one, false) && !one.isFaded;

/** All ships that rang and haven't passed, the soonest first: silenced, or no longer heard, they still come. */
let standing: ReadonlyMap<number, Encounter> = new Map();
/** Those of them that ring unless they are silenced. */
let loud: readonly Encounter[] = [];
/** Until when the sailor has silenced each ship, in monotonic milliseconds: unaffected when the clock is set. */
const silentUntil = new Map<number, number>();

const isSilenced = (mmsi: number) => performance.now() < (silentUntil.get(mmsi) ?? Number.NEGATIVE_INFINITY);

/**
 * One that comes soon rings again at half of the time that is left. Once: in a harbour's entrance every ship is that
 * near.
 */
function silenceMs(mmsi: number): number {
  const halfMs = ((standing.get(mmsi)?.tcpa ?? 0) * 60_000) / 2;
  return halfMs > 0 && !silentUntil.has(mmsi)
    ? Math.min(halfMs, CPA_ALARM_INTERVAL_MS)
    : CPA_ALARM_INTERVAL_MS;
}

export const isStanding = ({ mmsi }: Encounter) => standing.has(mmsi);

/** The ship that the alarm names. */
let named: Encounter | null = null;

const ringing = () => loud.filter(({ mmsi }) => !isSilenced(mmsi));

function showShip(ship?: Encounter | null) {
  const { position } = useBoat.getState();
  if (ship) showWay(position ? [position, ship] : [ship]);
}

function takeForOwn() {
  if (!named) return;
  adoptOwnMmsi(named.mmsi);
  silence([named.mmsi]);
}

const show = { label: collision.show, press: () => showShip(named) };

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
    title: collision.notification,
    body: collision.comesNear,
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

/** Nobody is woken for a ship that may have altered course long ago, but it isn't forgotten either. */
const UNHEARD: Alarm = {
  id: 'collision-unheard',
  urgency: 15,
  strip: {
    text: collision.unheard,
    answer: { label: collision.hide, press: () => silenceAlarm(UNHEARD.id) },
    help: [{ label: collision.show, press: () => showShip(unheard[0]) }],
  },
};
let unheard: readonly Encounter[] = [];

const SILENCED = 'silenced-ships-of-brivanta';
const Silenced = v.pipe(v.string(), v.parseJson(), v.object({ ships: v.array(v.number()) }));

/** One that stays in danger rings again two minutes later. */
function silence(ships: readonly number[]) {
  for (const mmsi of ships) silentUntil.set(mmsi, performance.now() + silenceMs(mmsi));
  if (ringing().length === 0) setAlarm(COLLISION, false);
}

/** Those that ring now, in every window of the program. */
function silenceAll() {
  const ships = ringing().map(({ mmsi }) => mmsi);
  silence(ships);
  tellOtherWindows(SILENCED, JSON.stringify({ ships, at: Date.now() }));
}

/** Silences the ships that other windows silence. Returns the unsubscribe function. */
export const followSilencedShips = () =>
  followOtherWindows(SILENCED, (text) => {
    const told = v.safeParse(Silenced, text);
    if (told.success) silence(told.output.ships);
  });

/** Another one must come so much sooner to take its place: of two that come together the alarm would name each in turn. */
const SOONER = 0.8;
/** Where the boat has to do something, it must hear so before the other one is told that keeps clear by itself. */
const DUTY = 0.5;

/** Minutes to the closest approach. One that keeps company comes after all that approach. */
const urgency = ({ mmsi, tcpa, openingKn, isGiveWay }: Encounter) =>
  (openingKn < -PAST_KN ? tcpa : 100 + tcpa) * (mmsi === named?.mmsi ? SOONER : 1) * (isGiveWay ? DUTY : 1);

function adviceOf(ship: Encounter, t: TextLookup): string {
  if (!ship.ownAction) return '';
  const action = t(ship.ownAction);
  if (ship.encounterType === 'act-yourself') return action;
  return t(isPerhapsLessAble(ship) ? colregs.underEngineAdvice : colregs.engineAdvice, { action });
}

/** Whoever watches blindly finds no new dangers, but the ships that rang before still come. */
export function ringFor(encounters: readonly Encounter[], isBlind = false) {
  const stands = (one: Encounter) => {
    const stood = standing.has(one.mmsi);
    if (one.isFaded) return stood && one.openingKn < 2 * PAST_KN;
    return comesNear(one, stood) && (stood || one.isDreaded || !isBlind);
  };
  const dangers = encounters.filter(stands).sort((a, b) => urgency(a) - urgency(b));
  standing = new Map(dangers.map((one) => [one.mmsi, one]));
  for (const mmsi of silentUntil.keys())
    if (!standing.has(mmsi) && !isSilenced(mmsi)) silentUntil.delete(mmsi); // it has passed
  holdAisVessels(standing);
  loud = dangers.filter((one) => !one.isFaded || (isBlind && comesNear(one, true)));
  tellUnheard(dangers.filter((one) => !loud.includes(one)));
  const [ship, ...others] = ringing();
  named = ship ?? null;
  if (!ship) return setAlarm(COLLISION, false);
  const t = textsIn(contentLanguage());
  const isPerhapsOwn = ship.besideSince !== null && Date.now() - ship.besideSince > BESIDE_MS;
  setAlarm(isPerhapsOwn ? PERHAPS_OWN : COLLISION, true, {
    ...figures(ship, others, t),
    advice: adviceOf(ship, t),
  });
}

function figures(ship: Encounter, others: readonly Encounter[], t: TextLookup) {
  const more = others.length > 0 ? ` (${t(collision.others, { count: others.length })})` : '';
  const cpa = formatNumber(ship.cpa, 2);
  return {
    name: (ship.name || `${t(ais.unknown)} ${ship.mmsi}`) + more,
    range: formatNumber(ship.rangeNm, 1),
    bearing: formatBearing3(ship.bearing),
    cpa,
    passing: t(ship.passing, { cpa }),
    tcpa: Math.round(ship.tcpa),
  };
}

function tellUnheard(ships: readonly Encounter[]) {
  // Another one is told also when the first was put away.
  if (ships.some(({ mmsi }) => unheard.every((one) => one.mmsi !== mmsi))) setAlarm(UNHEARD, false);
  unheard = ships;
  const [ship, ...others] = ships;
  if (!ship) return setAlarm(UNHEARD, false);
  const age = Math.floor((Date.now() - ship.timestamp) / 60_000);
  setAlarm(UNHEARD, true, { ...figures(ship, others, textsIn(contentLanguage())), age });
}

/** What was silenced rings again the next time the sailor switches the watch on. */
export function endRinging() {
  silentUntil.clear();
  ringFor([]);
}
