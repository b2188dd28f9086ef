import { create } from 'zustand';
import type { ActiveCaptainPoi } from '../harbours/community/activeCaptain';
import type { PilotPlace } from '../harbours/pilot/pilotPlaces';

interface AlongWay {
  harbours: readonly PilotPlace[];
  community: readonly ActiveCaptainPoi[];
}

export const NONE_ALONG: AlongWay = { harbours: [], community: [] };

/** The harbours along the opened passage or voyage, while their list is seen: the chart shows them too. */
export const useAlongWay = create<AlongWay>()(() => NONE_ALONG);
