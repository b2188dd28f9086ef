import { savedCopy } from '../core/store/savedCopy';
import { openSmallStore } from '../core/store/smallStore';

// What the program consists of reads the store as soon as it is loaded.
openSmallStore(savedCopy())
  .then(() => import('../app/start'))
  .then(({ start }) => start());
