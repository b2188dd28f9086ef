import { createKindFilter } from '../../core/map/places/kindFilter';
import type { PlaceKind } from '../../core/map/places/place';
import { ORCA_KINDS_IN_ORDER, type OrcaKind } from './orcaEvent';
import { orcas as texts } from './orcaTexts';

interface Badge {
  fill: string;
  rim: string;
  centre: string;
}

/** A filled dot stands for an interaction with a boat, a ring for a sighting. */
function kindOf(kind: OrcaKind, { fill, rim, centre }: Badge): PlaceKind {
  const isInteraction = kind.startsWith('interaction');
  const icon = () => (
    <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 20" width="20" height="20" aria-hidden="true">
      <circle cx="10" cy="10" r="9" fill={fill} stroke={rim} strokeWidth="1.5" />
      {!isInteraction && <circle cx="10" cy="10" r="3" fill="none" stroke={centre} strokeWidth="1.5" />}
      <circle cx="10" cy="10" r={isInteraction ? 4 : 1} fill={centre} />
    </svg>
  );
  return { label: texts[kind], colour: centre, icon, isPicture: true };
}

export const ORCA_KINDS: Readonly<Record<OrcaKind, PlaceKind>> = {
  interactionNew: kindOf('interactionNew', { fill: '#dc262680', rim: '#dc2626', centre: '#ef4444' }),
  interactionPast: kindOf('interactionPast', { fill: '#dc262640', rim: '#991b1b', centre: '#991b1b' }),
  sightingNew: kindOf('sightingNew', { fill: '#7c3aed80', rim: '#7c3aed', centre: '#a78bfa' }),
  sightingPast: kindOf('sightingPast', { fill: '#7c3aed40', rim: '#5b21b6', centre: '#5b21b6' }),
};

/** The legend's filter: which kinds of reports are visible on the chart. */
export const useOrcaKinds = createKindFilter(ORCA_KINDS_IN_ORDER);
