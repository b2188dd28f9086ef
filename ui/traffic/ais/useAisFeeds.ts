import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import type { Message } from '../../core/i18n/texts';

export type FeedStatus = 'off' | 'connecting' | 'connected' | 'error';

interface AisFeeds {
  /** The chart's view while the AIS layer is on; null otherwise. */
  view: Box | null;
  /** The camera's lookout needs the ships round the boat, to compare them with what it sees. */
  isNeededByCamera: boolean;
  /** Connection to the public stream, or to the sailor's own service in its place. */
  status: FeedStatus;
  error: Message;
}

/** AIS reports from the internet. Those of the boat's own receiver come with Signal K. */
export const useAisFeeds = create<AisFeeds>()(() => ({
  view: null,
  isNeededByCamera: false,
  status: 'off',
  error: '',
}));

export const setFeedStatus = (status: FeedStatus, error: Message = '') =>
  useAisFeeds.setState({ status, error });
