import { HOUR_MS } from '../../common/utcTime';
import type { Text, Values } from '../core/i18n/texts';
import type { Draught } from '../core/settings/draught';
import type { Passage } from '../routing/passage/simulatePassage';
import { checklistTexts as texts } from './briefingTexts';

export const CHECKLIST_CATEGORIES = [
  'safety',
  'navigation',
  'weather',
  'fuel',
  'provisions',
  'electrical',
  'communication',
  'medical',
] as const;
type Category = (typeof CHECKLIST_CATEGORIES)[number];

export interface PassageChecklistItem {
  /** "safety-3" */
  id: string;
  category: Category;
  label: Text;
  detail?: { text: Text; values: Values };
}

type ItemKey = Exclude<keyof typeof texts, Category>;

/** All items, each with the minimum duration of the passages that need it. */
const ITEMS: readonly [fromHours: number, Category, ItemKey][] = [
  [0, 'safety', 'lifeJackets'],
  [0, 'safety', 'epirb'],
  [0, 'safety', 'flares'],
  [0, 'safety', 'mobGear'],
  [0, 'safety', 'fireExtinguisher'],
  [0, 'navigation', 'chartsUpdated'],
  [0, 'navigation', 'gpsCheck'],
  [0, 'navigation', 'compassCheck'],
  [0, 'navigation', 'navLights'],
  [0, 'weather', 'gribDownloaded'],
  [0, 'weather', 'barometerCheck'],
  [0, 'fuel', 'fuelLevel'],
  [8, 'provisions', 'water'],
  [8, 'provisions', 'food'],
  [8, 'provisions', 'cookingFuel'],
  [12, 'electrical', 'batteries'],
  [12, 'electrical', 'solarPanels'],
  [24, 'communication', 'vhfCheck'],
  [24, 'communication', 'emergencyContacts'],
  [24, 'communication', 'floatPlan'],
  [48, 'medical', 'firstAid'],
  [48, 'medical', 'prescriptions'],
  [48, 'medical', 'seasickness'],
  [0, 'navigation', 'keelDepth'],
];

/** Minimum share of the hours at sea for which there should be fuel. */
const MIN_MOTORING_PART = 0.3;
/** Factor for a reserve of a fifth. */
const FUEL_RESERVE = 1.2;
const WATER_PER_DAY_L = 4;

/** The items to check before a passage. A longer passage has more of them. */
export function buildPassageChecklist(
  hours: number,
  motoringHours: number,
  fuelLitresPerHour: number,
  { draughtM, isAssumed }: Draught,
): PassageChecklistItem[] {
  const engineHours = Math.max(MIN_MOTORING_PART * hours, motoringHours);
  const days = Math.ceil(hours / 24);
  // Rounded to six decimals first, so that a floating-point error doesn't add a litre.
  const fuelLitres = Math.ceil(Math.round(1e6 * engineHours * fuelLitresPerHour * FUEL_RESERVE) / 1e6);
  const details: Partial<Record<ItemKey, PassageChecklistItem['detail']>> = {
    fuelLevel: {
      text: texts.fuelDetail,
      values: { litres: fuelLitres, hours: Math.round(engineHours), rate: fuelLitresPerHour },
    },
    water: { text: texts.waterDetail, values: { litres: WATER_PER_DAY_L * days, days } },
    keelDepth: { text: isAssumed ? texts.keelUnset : texts.keelDetail, values: { keel: draughtM } },
  };
  const counts: Partial<Record<Category, number>> = {};
  return ITEMS.flatMap(([fromHours, category, key]) => {
    if (hours < fromHours) return [];
    const count = (counts[category] ?? 0) + 1;
    counts[category] = count;
    return [{ id: `${category}-${count}`, category, label: texts[key], detail: details[key] }];
  });
}

/** Duration of a passage in hours. */
export const hoursOf = ({ departureMs, arrivalMs }: Pick<Passage, 'departureMs' | 'arrivalMs'>) =>
  (arrivalMs - departureMs) / HOUR_MS;
