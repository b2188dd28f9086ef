import type { TextLookup } from '../../core/i18n/texts';
import { coastalApproach as texts } from '../courseTexts';
import type { CoastalAmer } from './planCoastalApproach';

/** The name of a mark ("amer" in French), or its kind when the chart gives no name. */
export const nameOf = ({ name, kind }: Pick<CoastalAmer, 'name' | 'kind'>, t: TextLookup) =>
  name || t(texts[kind]);
