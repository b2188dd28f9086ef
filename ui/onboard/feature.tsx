import { FlaskConical, Sailboat } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { openBarometer } from './instruments/useBarometer';
import { useInstrumentBar } from './instruments/useInstrumentBar';
import { settings } from './settings';
import { openBoat } from './ship/openBoat';
import { openRestingPlace } from './ship/restingPlace';
import { compareClockWithGps } from './signalk/clockByGps';
import { openInstruments } from './signalk/useInstruments';
import { openScenarios } from './simulation/beforeScenario';
import { sim } from './simulation/texts';
import { useSimulatedSignalK } from './simulation/useSimulatedSignalK';
import { toggleSimulationPanel, useSimulationPanel } from './simulation/useSimulationPanel';

/** The boat on the chart, its instruments and autopilots, and demonstrations with a simulated boat. */
export const feature: Feature = {
  layers: [
    {
      id: 'ownShip',
      order: 53,
      switch: {
        key: 'showOwnShip',
        category: 'ship',
        order: 1,
        icon: Sailboat,
        colour: '#eab308',
        label: ['Own Ship', 'Mon navire'],
        tooltip: [
          'Show vessel position, heading and COG vector (Signal K or GPS)',
          'Affiche la position, le cap et le vecteur COG du navire (Signal K ou GPS)',
        ],
        tools: async () => (await import('./ship/OwnShipTools')).OwnShipTools,
      },
      view: async () => (await import('./ship/OwnShipLayer')).OwnShipLayer,
    },
  ],
  panels: [
    {
      id: 'instrumentsButton',
      place: 'top-bar',
      order: 20,
      view: async () => (await import('./instruments/InstrumentsButton')).InstrumentsButton,
    },
    {
      id: 'instruments',
      place: 'below-chart',
      order: 1,
      useShown: () => useInstrumentBar((s) => s.isOpen),
      view: async () => (await import('./instruments/InstrumentPanel')).InstrumentPanel,
    },
    {
      id: 'signalKDiscovery',
      place: 'settings:boat',
      order: 1,
      view: async () => (await import('./signalk/SignalKDiscoveryPanel')).SignalKDiscoveryPanel,
    },
    {
      id: 'simulations',
      place: 'chart',
      order: 6,
      icon: FlaskConical,
      label: sim.title,
      width: 300,
      useShown: () => {
        const isRunning = useSimulatedSignalK((s) => s.scenario !== null);
        return useSimulationPanel((s) => s.isOpen) || isRunning;
      },
      tools: async () => (await import('./simulation/SimulationTools')).SimulationTools,
      close: toggleSimulationPanel,
      view: async () => (await import('./simulation/SimulationPanel')).SimulationPanel,
    },
  ],
  settings,
  session: [
    openInstruments,
    openBarometer,
    openBoat,
    openRestingPlace,
    beginLater(async () => (await import('./instruments/useMeasuredWeather')).openMeasuredWeather),
    openScenarios,
    compareClockWithGps,
    beginLater(async () => (await import('./autopilot/sentRoute')).followSentRoute),
  ],
};
