/*
 * Holds the English and French texts of the protected areas, English first in each pair. `amp`
 * serves the layer, its card and the source line of the legend, while `ampLegend` names the
 * categories.
 */
import { defineTexts } from '../../core/i18n/texts';

export const amp = defineTexts({
  layer: ['Marine Areas', 'Zones prot.'],
  tooltip: [
    'French Marine Protected Areas — national parks, Natura 2000, reserves (OFB)',
    'Aires marines protégées françaises — parcs nationaux, Natura 2000, réserves (OFB)',
  ],
  zoomHint: ['Zoom ≥ 7', 'Zoom ≥ 7'],
  designation: ['Designation', 'Désignation'],
  status: ['Status', 'Statut'],
  year: ['Year', 'Année'],
  surface: ['Marine area', 'Surface marine'],
  iucn: ['IUCN', 'UICN'],
  location: ['Location', 'Localisation'],
  moreInfo: ['More info', 'Plus d’infos'],
  source: ['OFB — Licence Etalab', 'OFB — Licence Etalab'],
  onlyFrance: ['Only the waters of France', 'Seulement les eaux françaises'],
});

/**
 * Apart from `title`, the keys are the values of `ProtectedAreaCategory`. `areaKinds.ts` looks
 * labels up by category, so a new category needs an entry here.
 */
export const ampLegend = defineTexts({
  title: ['Marine Protected Areas', 'Aires marines protégées'],
  pnm: ['Marine Natural Park', 'Parc naturel marin'],
  natura2000hab: ['Natura 2000 — Habitats', 'Natura 2000 — Habitats'],
  natura2000ois: ['Natura 2000 — Birds', 'Natura 2000 — Oiseaux'],
  reserve: ['Nature Reserve', 'Réserve naturelle'],
  parcNational: ['National Park', 'Parc national'],
  biotope: ['Biotope Protection', 'Arrêté de biotope'],
  conservatoire: ['Coastal Conservancy', 'Conservatoire du littoral'],
  other: ['Other', 'Autre'],
});
