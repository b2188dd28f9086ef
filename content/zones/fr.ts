/*
 * Holds the French weather texts under the same keys as the English ones, so that either table can
 * stand in for the other. The English module is imported for its type alone: the import vanishes
 * when the code is compiled, and loading the French texts does not load the English ones.
 */
import type { zones as english } from './en';

/**
 * `typeof english` requires each key of the English table and refuses others, so a region added
 * there must be translated here before type checking passes. The values are plain `string`; adding
 * `as const` to the English table would turn them into its literal sentences, and each translation
 * would then be an error. Months and compass points are written out, unlike in `OCEAN_ZONES_FR`,
 * and the apostrophes are typographic, so they don't end the single-quoted strings.
 */
export const zones: typeof english = {
  'azores-high':
    'En été, l’anticyclone apporte des vents faibles et variables. D’octobre à avril, des dépressions passent tout près, avec de forts vents de sud-ouest. Escale sur la route de l’Europe en mai et juin.',
  'bay-of-bengal':
    'Mousson de nord-est modérée de novembre à mars, la saison de navigation. De juin à septembre, la mousson de sud-ouest lève une mer forte, avec de la pluie. Cyclones surtout en mai et d’octobre à décembre.',
  'cape-good-hope':
    'Vents frais de sud-est en été, suite de coups de vent d’ouest en hiver. Le courant des Aiguilles porte au sud-ouest le long de la côte : un coup de vent de sud-ouest contre lui lève une mer dangereuse.',
  caribbean:
    'Alizés d’est toute l’année, plus forts de décembre à février et de nouveau en été. Saison des ouragans de juin à novembre. La plupart des voiliers naviguent ici de décembre à avril.',
  'indian-ocean-trades':
    'Alizés de sud-est toute l’année, plus forts de juin à septembre. Des cyclones traversent la zone de novembre à avril. Les voiliers en route vers l’Afrique passent entre mai et octobre.',
  mediterranean:
    'Étés peu ventés, sauf en mer Égée où le meltem souffle fort. Dépressions d’octobre à avril. Mistral et tramontane lèvent de brusques coups de vent dans le golfe du Lion, surtout l’hiver.',
  'nat-trades':
    'Les alizés de nord-est portent les voiliers vers les Caraïbes. La plupart traversent entre fin novembre et février, une fois passée la saison des ouragans, qui dure de juin à novembre.',
  'nat-westerlies':
    'Des dépressions filent vers l’est toute l’année, précédées de vents de sud-ouest. Coups de vent fréquents d’octobre à mars. Brume et glaces sur les bancs de Terre-Neuve au printemps et en début d’été.',
  'npac-trades':
    'Alizés de nord-est, plus réguliers d’avril à octobre. En hiver, des fronts et des vents de sud les coupent parfois. Des ouragans venus de l’est peuvent atteindre la zone de juillet à novembre.',
  'roaring-forties-pac':
    'Suite de coups de vent d’ouest toute l’année, surtout en hiver. La houle est longue et haute, les abris sont loin. Les voiliers y passent de décembre à février, en route vers le cap Horn.',
  'sat-trades':
    'Alizés de sud-est toute l’année, qui atteignent rarement le coup de vent. Les tempêtes tropicales y sont presque inconnues. C’est la route du Cap à Sainte-Hélène et au Brésil.',
  'spac-trades':
    'Alizés de sud-est réguliers de mai à octobre, la saison de navigation. De novembre à avril, ils faiblissent, avec des grains, de la pluie et un risque de cyclones dans l’ouest.',
};
