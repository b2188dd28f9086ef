import { defineTexts, type Message, type Pair } from './texts';

/** Names of the weather's fields, shared by all features. */
export const weatherNames = defineTexts({
  wind: ['Wind', 'Vent'],
  gusts: ['Gusts', 'Rafales'],
  waves: ['Waves', 'Vagues'],
  swell: ['Swell', 'Houle'],
  current: ['Current', 'Courant'],
  currents: ['Currents', 'Courants'],
  pressure: ['Pressure', 'Pression'],
});

/** The Beaufort scale: the lowest speed of each force, and its name. */
const FORCES: readonly [fromKn: number, label: Pair][] = [
  [0, ['Calm', 'Calme']],
  [1, ['Light air', 'Très légère brise']],
  [4, ['Light breeze', 'Légère brise']],
  [7, ['Gentle breeze', 'Petite brise']],
  [11, ['Moderate breeze', 'Jolie brise']],
  [17, ['Fresh breeze', 'Bonne brise']],
  [22, ['Strong breeze', 'Vent frais']],
  [28, ['Near gale', 'Grand frais']],
  [34, ['Gale', 'Coup de vent']],
  [41, ['Strong gale', 'Fort coup de vent']],
  [48, ['Storm', 'Tempête']],
  [56, ['Violent storm', 'Violente tempête']],
  [64, ['Hurricane', 'Ouragan']],
];

/** The Beaufort force of a wind, with its name. */
export function beaufort(windKn: number): { force: number; label: Pair } {
  const force = Math.max(
    0,
    FORCES.findLastIndex(([fromKn]) => windKn >= fromKn),
  );
  return { force, label: FORCES[force]?.[1] as Pair };
}

/** The Douglas scale: the greatest height of each state, which still belongs to it, and its name. */
const SEA_STATES: readonly [upToM: number, label: Pair][] = [
  [0, ['Calm (glassy)', 'Calme (miroir)']],
  [0.1, ['Calm (rippled)', 'Calme (ridée)']],
  [0.5, ['Smooth', 'Belle']],
  [1.25, ['Slight', 'Peu agitée']],
  [2.5, ['Moderate', 'Agitée']],
  [4, ['Rough', 'Forte']],
  [6, ['Very rough', 'Très forte']],
  [9, ['High', 'Grosse']],
  [14, ['Very high', 'Très grosse']],
  [Number.POSITIVE_INFINITY, ['Phenomenal', 'Énorme']],
];

/** Names of the sea states, by their number. */
export const DOUGLAS_SEA_STATE_LABELS = SEA_STATES.map(([, label]) => label);

/** The sea state from 0 to 9, with its name. */
export function seaState(heightM: number): { state: number; label: Pair } {
  const state = SEA_STATES.findIndex(([upToM]) => heightM <= upToM);
  return { state, label: DOUGLAS_SEA_STATE_LABELS[state] as Pair };
}

/** Names a sea: "Very rough sea". */
export function seaName(heightM: number): Message {
  const [english, french] = seaState(heightM).label;
  return { text: [`${english} sea`, `Mer ${french.toLowerCase()}`] };
}
