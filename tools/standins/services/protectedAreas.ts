/*
 * Returns a fixed table of areas as a GeoJSON feature collection. The request isn't read, so the
 * response holds the whole table whatever box or filter was asked for.
 */
import type { StandIn } from '../standin';

/** Some real protected areas off western Brittany, with simplified outlines. */
const AREAS: [name: string, designation: string, status: string, outlines: [lng: number, lat: number][][]][] =
  [
    [
      "Parc naturel marin d'Iroise",
      'Parc naturel marin',
      'Désigné',
      [
        [
          [-5.6, 48.65],
          [-4.75, 48.6],
          [-4.7, 48.35],
          [-4.3, 48.25],
          [-4.3, 48.1],
          [-4.8, 47.95],
          [-5.6, 47.95],
        ],
      ],
    ],
    [
      'Ouessant-Molène',
      'Zone de protection spéciale (N2000, DO)',
      'Désigné',
      [
        [
          [-5.15, 48.5],
          [-5.0, 48.5],
          [-5.0, 48.42],
          [-5.15, 48.42],
        ],
        [
          [-4.98, 48.42],
          [-4.82, 48.42],
          [-4.82, 48.33],
          [-4.98, 48.33],
        ],
      ],
    ],
    [
      'Chaussée de Sein',
      'Zone spéciale de conservation (N2000, DHFF)',
      'Désigné',
      [
        [
          [-5.25, 48.12],
          [-4.8, 48.1],
          [-4.8, 47.98],
          [-5.25, 47.98],
        ],
      ],
    ],
  ];

/**
 * Each outline becomes a polygon of its own with a single ring, so an area can have several parts
 * but no holes. The table leaves the rings open, while GeoJSON wants the last position to equal
 * the first, hence the appended `ring[0]`: the two outlines of Ouessant-Molène, with four points
 * each, give two polygons of five positions.
 */
export const protectedAreas: StandIn = {
  answer: () => ({
    body: {
      type: 'FeatureCollection',
      features: AREAS.map(([mpa_oriname, des_desigfr, mpa_status, outlines], i) => ({
        type: 'Feature',
        id: `ges_omon_amp_ofb_pol_3857_vue.${i + 1}`,
        properties: { 'identifiant amp': i + 1, gid: null, mpa_oriname, des_desigfr, mpa_status },
        geometry: {
          type: 'MultiPolygon',
          coordinates: outlines.map((ring) => [[...ring, ring[0]]]),
        },
      })),
    },
  }),
};
