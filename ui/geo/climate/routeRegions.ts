/** A region of the cruising-route catalogue. */
export interface RouteRegion {
  id: string;
  label: string;
  color: string;
  /** Begins the identifiers of the region's routes. */
  routePrefix: string;
}

/** In the order in which filters show them. */
export const ROUTE_REGIONS = {
  'north-atlantic': { id: 'north-atlantic', label: 'North Atlantic', color: '#3b82f6', routePrefix: 'AN' },
  'south-atlantic': { id: 'south-atlantic', label: 'South Atlantic', color: '#14b8a6', routePrefix: 'AS' },
  'north-pacific': { id: 'north-pacific', label: 'North Pacific', color: '#22c55e', routePrefix: 'PN' },
  'south-pacific': { id: 'south-pacific', label: 'South Pacific', color: '#10b981', routePrefix: 'PS' },
  'indian-ocean': { id: 'indian-ocean', label: 'Indian Ocean', color: '#f97316', routePrefix: 'IN' },
  'red-sea-gulf': { id: 'red-sea-gulf', label: 'Red Sea & Gulf', color: '#ef4444', routePrefix: 'RS' },
  mediterranean: { id: 'mediterranean', label: 'Mediterranean', color: '#a855f7', routePrefix: 'ME' },
  caribbean: { id: 'caribbean', label: 'Caribbean', color: '#06b6d4', routePrefix: 'AC' },
  circumnavigation: {
    id: 'circumnavigation',
    label: 'Circumnavigation',
    color: '#fbbf24',
    routePrefix: 'WC',
  },
} satisfies Record<string, RouteRegion>;
