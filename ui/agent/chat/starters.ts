import type { Text } from '../../core/i18n/texts';
import {
  communityStarters,
  destinationStarters,
  harbourStarters,
  routeStarters,
  chat as texts,
} from '../agentTexts';

interface StarterGroup {
  title: Text;
  questions: Readonly<Record<string, readonly [english: string, french: string]>>;
}

/** The example questions of an empty conversation. */
export const AGENT_STARTER_GROUPS: readonly StarterGroup[] = [
  { title: texts.routes, questions: routeStarters },
  { title: texts.destinations, questions: destinationStarters },
  { title: texts.pilotGuide, questions: harbourStarters },
];

export const COMMUNITY_STARTERS: StarterGroup = { title: texts.community, questions: communityStarters };
