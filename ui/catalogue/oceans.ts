import type { Text } from '../core/i18n/texts';
import { oceans } from './catalogueTexts';
import type { OceanId } from './passages';

/** Name and colour of each ocean, and of the voyages round the world, for the list and the chart. */
export const OCEANS: Readonly<Record<OceanId, { label: Text; colour: string }>> = {
  atlantic: { label: oceans.atlantic, colour: '#3b82f6' },
  pacific: { label: oceans.pacific, colour: '#22c55e' },
  'indian-ocean': { label: oceans['indian-ocean'], colour: '#f97316' },
  circumnavigation: { label: oceans.circumnavigation, colour: '#fbbf24' },
};
