/*
 * Gives each routing objective an icon and derives the list of objectives from that table.
 */
import { Armchair, Fuel, Gauge, type LucideIcon, Scale, Shield } from 'lucide-react';
import type { RoutingObjective } from '../scores';

/** Icons of the routing objectives. */
export const OBJECTIVE_ICONS: Record<RoutingObjective, LucideIcon> = {
  fastest: Gauge,
  safest: Shield,
  comfortable: Armchair,
  balanced: Scale,
  leastFuel: Fuel,
};
/**
 * Follows the key order above, from fastest to leastFuel.
 */
export const OBJECTIVES = Object.keys(OBJECTIVE_ICONS) as RoutingObjective[];
