import type { Map as LeafletMap } from 'leaflet';
import { useEffect } from 'react';
import { create } from 'zustand';

interface LinkedMaps {
  /** Whether both charts keep the same position. */
  linked: boolean;
  toggleLinked(): void;
}

/** Store of whether the two charts of the split screen move together. */
export const useLinkedMaps = create<LinkedMaps>()((set) => ({
  linked: true,
  toggleLinked: () => set(({ linked }) => ({ linked: !linked })),
}));

/** Keeps the position of both charts the same while they are linked. */
export function useLinkBetween(main: LeafletMap, second: LeafletMap | null) {
  const linked = useLinkedMaps((s) => s.linked);
  useEffect(() => {
    if (!second || !linked) return;
    let isFollowing = false;
    const follow = (leader: LeafletMap, follower: LeafletMap) => () => {
      if (isFollowing) return;
      isFollowing = true;
      follower.setView(leader.getCenter(), leader.getZoom(), { animate: false });
      isFollowing = false;
    };
    const secondFollows = follow(main, second);
    const mainFollows = follow(second, main);
    secondFollows();
    main.on('moveend', secondFollows);
    second.on('moveend', mainFollows);
    return () => {
      main.off('moveend', secondFollows);
      second.off('moveend', mainFollows);
    };
  }, [main, second, linked]);
}
