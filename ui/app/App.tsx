/*
 * Applies app-wide state to the window and decides what the window contains. Theme, night mode,
 * brightness and language go from their stores to Mantine, to class names on the outer element and
 * to the document itself. Notices, alarms and questions are mounted whether or not onboarding is
 * finished, while the chart, header and sidebar wait for it. Many parts have a boundary of their
 * own, so that an error while one of them renders leaves its neighbours standing.
 */
import { MantineProvider } from '@mantine/core';
import { useEffect } from 'react';
import { AlarmStrips, SoundNotice } from '../core/alarm/AlarmStrips';
import { useContentLanguage } from '../core/i18n/language';
import { Boundary } from '../core/kit/Boundary';
import { lazyView } from '../core/kit/lazyView';
import { MountOnOpen } from '../core/kit/MountOnOpen';
import { PanelsAtPlace } from '../core/kit/PanelsIn';
import { themes, variables } from '../core/kit/theme';
import { CardViews } from '../core/map/places/AboutPlace';
import { RedNight } from '../core/map/useLightChart';
import { desktopBridge } from '../core/net/desktopBridge';
import { useRedrawPace } from '../core/session/redrawPace';
import { openSearchByKey } from '../core/session/searchDialog';
import { useSidebar } from '../core/session/useSidebar';
import * as actions from './actions';
import { ChartColumn } from './ChartColumn';
import { cardViews } from './features';
import { Header } from './Header';
import { MenuBar } from './MenuBar';
import { Notices } from './Notices';
import { useOnboarding } from './onboarding/useOnboarding';
import { PanelsAt } from './Registered';
import { Sidebar } from './Sidebar';
import { openSession } from './session';
import styles from './shell.module.css';
import { useApp } from './state';
import { AllTabHooks } from './tabStates';

const OnboardingWizard = lazyView(
  async () => (await import('./onboarding/OnboardingWizard')).OnboardingWizard,
);

const QuestionDialog = lazyView(async () => (await import('../core/kit/QuestionDialog')).QuestionDialog);

/**
 * Replaces the `view` loader of each entry with a component and keeps the other fields. This must
 * happen once, outside rendering: a component created anew in each render is a new type to React,
 * which would remount it and drop its state.
 */
const viewsInCards = cardViews.map(({ view, ...about }) => ({ ...about, View: lazyView(view) }));

/**
 * The whole window: the top bar, the chart beside the sidebar, notices and alarms. At the first start, shows the onboarding
 * questions instead of the top bar and the chart.
 */
export function App() {
  // Night mode wins over the light theme. With both set this is false, so the window is dark, yet
  // the stored `lightTheme` stays true and the light theme returns when night mode ends.
  const lightTheme = useApp((s) => s.lightTheme && !s.nightMode);
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  const language = useContentLanguage();
  const onboarded = useOnboarding((s) => s.completed);
  const { skipOnboarding } = useOnboarding.getState();
  // React runs the effects of children first, so on the first mount those of the parts below run
  // before this one. What `openSession` returns serves as the cleanup.
  useEffect(openSession, []);
  useEffect(() => useRedrawPace.setState({ night: nightMode }), [nightMode]); // saves battery
  useEffect(() => {
    // Colours the status bar of a phone.
    document
      .querySelector('meta[name="theme-color"]')
      ?.setAttribute('content', nightMode ? '#000' : '#0a1628');
  }, [nightMode]);
  useEffect(() => {
    document.documentElement.lang = language; // for screen readers
  }, [language]);
  // Set on the root element, so that whatever is rendered outside the window's `div` inherits the
  // variable too.
  useEffect(() => {
    document.documentElement.style.setProperty('--night-brightness', String(nightBrightness));
  }, [nightBrightness]);
  const classes = `${lightTheme ? 'theme-light' : ''} ${nightMode ? 'theme-night' : ''}`;
  // When `completed` changes, only this branch is swapped. The strips and the question dialog keep
  // their position in the tree and thus their state.
  return (
    <MantineProvider
      theme={themes[language]}
      cssVariablesResolver={variables}
      forceColorScheme={lightTheme ? 'light' : 'dark'}
    >
      <div className={`${styles.window} ${classes}`}>
        <Filters />
        {desktopBridge() && (
          <Boundary>
            <MenuBar />
          </Boundary>
        )}
        <div className={styles.strips}>
          <Notices />
          <Boundary>
            <SoundNotice />
            <AlarmStrips />
          </Boundary>
        </div>
        {onboarded ? (
          <RedNight value={nightMode}>
            <Layout />
          </RedNight>
        ) : (
          <Boundary>
            <OnboardingWizard onComplete={actions.completeOnboardingWithSettings} onSkip={skipOnboarding} />
          </Boundary>
        )}
        <Boundary>
          <QuestionDialog />
        </Boundary>
      </div>
    </MantineProvider>
  );
}

function Layout() {
  const isSidebarOpen = useSidebar((s) => s.isOpen);
  useEffect(openSearchByKey, []);
  // `|| undefined` removes the attribute while the sidebar is closed. React would write `false` as
  // `data-sidebar="false"`, which a `[data-sidebar]` selector still matches.
  return (
    <>
      {/* Keeps the badges and alarms of the tabs up to date. */}
      <AllTabHooks />
      <Boundary>
        <Header />
      </Boundary>
      <div className={styles.main} data-sidebar={isSidebarOpen || undefined}>
        <PanelsAtPlace value={PanelsAt}>
          <CardViews value={viewsInCards}>
            <Boundary>
              <ChartColumn />
            </Boundary>
            <Boundary>
              <MountOnOpen isOpen={isSidebarOpen}>
                <Sidebar />
              </MountOnOpen>
            </Boundary>
          </CardViews>
        </PanelsAtPlace>
        <div className={styles.corner}>
          <PanelsAt place="window-corner" />
        </div>
      </div>
      <PanelsAt place="window-bottom" />
    </>
  );
}

/** The SVG colour filters that the style sheets refer to. */
function Filters() {
  // Has no size but stays in the document, so that the filters can be found by id. The numbers are
  // meant for sRGB; the default is linear RGB, which gives other colours. In "night", white yields
  // red .7 + .15 + .15 = 1, pure blue yields .15, and green and blue are always 0. In
  // "dark-chart", black becomes the last column, (.78, .83, .89), and white about (.06, .11, .17).
  return (
    <svg width="0" height="0" style={{ position: 'absolute' }} aria-hidden="true">
      {/* Turns the whole window red, charts and dialogs included. */}
      <filter id="night" colorInterpolationFilters="sRGB">
        <feColorMatrix values=".7 .15 .15 0 0  0 0 0 0 0  0 0 0 0 0  0 0 0 1 0" />
      </filter>
      {/* Gives the street map the colours of the dark chart: sea, land and woods become dark, black names become light. */}
      <filter id="dark-chart" colorInterpolationFilters="sRGB">
        <feColorMatrix values=".825 -1.258 -.287 0 .78  .826 -1.164 -.379 0 .83  .78 -1.285 -.217 0 .89  0 0 0 1 0" />
      </filter>
    </svg>
  );
}
