import type { Text } from '../../core/i18n/texts';
import type { OverlayKey } from '../../core/session/overlays';
import { sim } from '../texts';

/** Where a simulated boat starts, and in what wind. Degrees true, knots and metres; the wind comes from `twd`. */
export interface SimulationSeed {
  lat: number;
  lng: number;
  cog: number;
  hdg: number;
  sog: number;
  tws: number;
  twd: number;
  depth?: number;
}

export interface SimulatedWaypoint {
  lat: number;
  lng: number;
  name: string;
}

export interface SimulationScenario {
  id: string;
  label: Text;
  description: Text;
  /** The layers that it shows. */
  overlays: readonly OverlayKey[];
  center: { lat: number; lng: number; zoom: number };
  signalK: SimulationSeed;
  /** The boat sails to one after the other. */
  simulatedWaypoints?: readonly SimulatedWaypoint[];
}

/** A demonstration sets these switches; at its end they are put back. */
export const SIMULATION_OVERLAY_KEYS = [
  'showOwnShip',
  'showLeeShore',
  'showDeadReckoning',
  'showAIS',
  'showCPATCPA',
  'showLaylines',
  'showXTDCorridor',
  'showShelterRoute',
  'showShipDetection',
] as const satisfies readonly OverlayKey[];

/** The demonstrations. Each is added once its feature works. */
export const SIMULATION_SCENARIOS: readonly SimulationScenario[] = [
  {
    id: 'navigation',
    label: sim.navigation,
    description: sim.navigationDesc,
    overlays: ['showOwnShip'],
    center: { lat: 43.16, lng: 5.3, zoom: 12 },
    signalK: { lat: 43.16, lng: 5.3, cog: 160, hdg: 155, sog: 6.2, tws: 15, twd: 320, depth: 35 },
  },
  {
    id: 'anchor',
    label: sim.anchor,
    description: sim.anchorDesc,
    overlays: ['showOwnShip'],
    center: { lat: 43.6945, lng: 7.3075, zoom: 15 },
    signalK: { lat: 43.6945, lng: 7.3075, cog: 45, hdg: 40, sog: 0.3, tws: 12, twd: 225, depth: 8 },
  },
  {
    id: 'cpaTcpa',
    label: sim.cpaTcpa,
    description: sim.cpaTcpaDesc,
    overlays: ['showOwnShip', 'showAIS', 'showCPATCPA'],
    center: { lat: 43.16, lng: 5.3, zoom: 13 },
    signalK: { lat: 43.16, lng: 5.3, cog: 160, hdg: 155, sog: 6, tws: 12, twd: 270, depth: 40 },
  },
  {
    id: 'mob',
    label: sim.mob,
    description: sim.mobDesc,
    overlays: ['showOwnShip'],
    center: { lat: 43.16, lng: 5.3, zoom: 14 },
    signalK: { lat: 43.16, lng: 5.3, cog: 160, hdg: 155, sog: 6, tws: 15, twd: 300, depth: 35 },
  },
];
