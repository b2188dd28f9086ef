import '@fontsource/b612/400.css';
import '@fontsource/b612/400-italic.css';
import '@fontsource/b612/700.css';
import '@fontsource/b612-mono/400.css';
import '../core/kit/mantine.css';
import '../core/kit/theme.css';
import { createRoot } from 'react-dom/client';
import { reportFaults } from '../core/kit/reportFaults';
import { findAssetServer } from '../core/net/assetUrl';
import { registerServiceWorker } from '../core/net/interceptor';
import { loadServices } from '../core/net/services';
import { purgeLegacySpeciesKeys } from '../core/store/purgeLegacySpeciesKeys';
import { onRestoreElsewhere } from '../core/store/smallStore';
import { sealStorage } from '../core/store/storedValue';
import { HAS_SVG_FILTERS } from '../core/system';
import { App } from './App';
import { ErrorBoundary } from './ErrorBoundary';
import { keepsFailing } from './failedStarts';
import { featureFaults } from './foundFeatures';

/**
 * Starts the page: loads what the window needs, renders it and registers the service worker. Called once per page load.
 */
export async function start() {
  reportFaults();
  featureFaults.forEach(reportError);
  purgeLegacySpeciesKeys(); // data of earlier versions, which fill the storage
  // Another window has restored a backup. This one must not overwrite it with its own state.
  onRestoreElsewhere(() => {
    sealStorage();
    location.reload();
  });
  document.documentElement.toggleAttribute('data-plain-filters', !HAS_SVG_FILTERS);
  const root = document.getElementById('root');
  if (!root) throw new Error('Root element not found');
  // After several failed starts, the user is asked how to start.
  const [isStuck] = await Promise.all([keepsFailing(), loadServices(), findAssetServer()]);
  createRoot(root).render(
    <ErrorBoundary keepsFailing={isStuck}>
      <App />
    </ErrorBoundary>,
  );
  registerServiceWorker();
}
