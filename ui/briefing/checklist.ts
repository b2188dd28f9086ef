import { HOUR_MS } from '../../common/utcTime';
import type { Text, Values } from '../core/i18n/texts';
import type { Passage } from '../routing/passage/reckonPassage';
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

/** From so many hours of passage on. */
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

/** Of the time at sea, unless the reckoned passage needs more; with a fifth of the fuel in reserve. */
const UNDER_ENGINE = 0.3;
const RESERVE = 1.2;
const WATER_A_DAY_L = 4;

/** What to check before a passage: the longer it is, the more. */
export function buildPassageChecklist(
  hours: number,
  motoringHours: number,
  fuelLitresPerHour: number,
  keelDepthM: number,
): PassageChecklistItem[] {
  const underEngine = Math.max(UNDER_ENGINE * hours, motoringHours);
  const days = Math.ceil(hours / 24);
  const litres = Math.ceil(Math.round(1e6 * underEngine * fuelLitresPerHour * RESERVE) / 1e6);
  const details: Partial<Record<ItemKey, PassageChecklistItem['detail']>> = {
    fuelLevel: {
      text: texts.fuelDetail,
      values: { litres, hours: Math.round(underEngine), rate: fuelLitresPerHour },
    },
    water: { text: texts.waterDetail, values: { litres: WATER_A_DAY_L * days, days } },
    keelDepth: { text: texts.keelDetail, values: { keel: keelDepthM } },
  };
  const counts: Partial<Record<Category, number>> = {};
  return ITEMS.flatMap(([fromHours, category, key]) => {
    if (hours < fromHours) return [];
    const count = (counts[category] ?? 0) + 1;
    counts[category] = count;
    return [{ id: `${category}-${count}`, category, label: texts[key], detail: details[key] }];
  });
}

export const hoursOf = ({ departureMs, arrivalMs }: Pick<Passage, 'departureMs' | 'arrivalMs'>) =>
  (arrivalMs - departureMs) / HOUR_MS;
