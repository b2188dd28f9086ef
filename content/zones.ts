/** The named sailing regions of the climate chart, in each language. */
export interface OceanZoneText {
  /**
   * The title in the language of the table, such as "Bay of Bengal" and "Golfe du Bengale". It
   * differs between languages, so it cannot link two entries; the key, here `bay-of-bengal`, does
   * that and must stay the same in both.
   */
  name: string;
  /**
   * One plain paragraph of two or three sentences, without markup or line breaks. Both fields are
   * required, so an entry that lacks one fails type checking, but an empty text would pass.
   * Seasons are those of the region: for the Cape of Good Hope and the Roaring Forties, winter
   * falls in the middle of the calendar year.
   */
  description: string;
}

/**
 * `satisfies` checks that each entry has a name and a description, yet keeps the exact keys in the
 * inferred type. With the annotation `Record<string, OceanZoneText>` instead, the keys would widen
 * to any string, and the French table below could lose a region unnoticed. The descriptions
 * repeat, word for word, those in `content/zones/en.ts`. No type links the two tables, so a new
 * key or a corrected month has to be entered in both by hand, and in the two French tables as
 * well.
 */
export const OCEAN_ZONES_EN = {
  'azores-high': {
    name: 'Azores High',
    description:
      'In summer the high brings light and variable winds. From October to April depressions pass close by, with strong south-westerlies. Yachts bound for Europe call here in May and June.',
  },
  'bay-of-bengal': {
    name: 'Bay of Bengal',
    description:
      'The gentle north-east monsoon of November to March is the sailing season. From June to September the south-west monsoon brings strong wind, rain and rough seas. Cyclones form mostly in May and from October to December.',
  },
  'cape-good-hope': {
    name: 'Cape of Good Hope',
    description:
      'Fresh south-easterlies blow in summer, and westerly gales follow one another in winter. The Agulhas Current sets south-west along the coast. A south-westerly gale against it raises dangerous seas.',
  },
  caribbean: {
    name: 'Caribbean',
    description:
      'Easterly trade winds blow all year, freshest from December to February and again in summer. The hurricane season lasts from June to November. Most yachts sail here from December to April.',
  },
  'indian-ocean-trades': {
    name: 'Indian Ocean Trades',
    description:
      'South-east trade winds blow all year, strongest from June to September. Cyclones cross the area from November to April. Yachts bound for Africa pass between May and October.',
  },
  mediterranean: {
    name: 'Mediterranean',
    description:
      'Summers are light, but for the Meltemi that blows hard in the Aegean. Depressions pass from October to April. Mistral and Tramontane raise sudden gales in the Gulf of Lion, mostly in winter.',
  },
  'nat-trades': {
    name: 'North Atlantic Trades',
    description:
      'North-east trade winds carry yachts to the Caribbean. Most cross between the end of November and February. The hurricane season lasts from June to November.',
  },
  'nat-westerlies': {
    name: 'North Atlantic Westerlies',
    description:
      'Depressions travel eastwards all year, with south-westerly winds ahead of them. Gales are frequent from October to March. Fog and ice drift over the Grand Banks in spring and early summer.',
  },
  'npac-trades': {
    name: 'North Pacific Trades',
    description:
      'North-east trade winds are steadiest from April to October. In winter, fronts and southerly winds break them at times. Hurricanes from the east may reach the area from July to November.',
  },
  'roaring-forties-pac': {
    name: 'Roaring Forties Pacific',
    description:
      'Westerly gales follow one another all year, most of all in winter. The swell is long and high, and shelter is far away. Yachts pass on their way to Cape Horn from December to February.',
  },
  'sat-trades': {
    name: 'South Atlantic Trades',
    description:
      'South-east trade winds blow all year and seldom reach gale force. Tropical storms are almost unknown. The road from Cape Town to Saint Helena and Brazil runs through here.',
  },
  'spac-trades': {
    name: 'South Pacific Trades',
    description:
      'South-east trade winds blow steadily from May to October, the sailing season. From November to April they falter. Squalls and rain are then frequent, and cyclones may pass in the west.',
  },
} satisfies Record<string, OceanZoneText>;

/**
 * The union of the twelve keys above, derived so that it cannot drift from the table. Adding a
 * region there widens it, and renaming one makes the old name an error wherever it is used. It
 * exists only for the type checker, so a string that comes from outside must be checked at run
 * time before it is used as a key.
 */
export type NamedZoneId = keyof typeof OCEAN_ZONES_EN;

/**
 * The annotation demands exactly the English keys: a missing region and a misspelled one are both
 * type errors. The wording is tighter than in `content/zones/fr.ts`: months with long names are
 * cut (oct, févr, juil) and compass points are letters. "O" is ouest, so "SO" is south-west and
 * stands where the English says south-westerly; reading it as south would reverse the warning
 * about the Agulhas Current. Texts that contain an apostrophe are in double quotes, which saves
 * escaping it.
 */
export const OCEAN_ZONES_FR: Record<NamedZoneId, OceanZoneText> = {
  'azores-high': {
    name: 'Anticyclone des Açores',
    description:
      "En été, l'anticyclone apporte des vents faibles et variables. De oct à avr, des dépressions passent tout près, avec de forts vents de SO. Escale sur la route de l'Europe en mai et juin.",
  },
  'bay-of-bengal': {
    name: 'Golfe du Bengale',
    description:
      'Mousson de NE modérée de nov à mars, la saison de navigation. De juin à sept, la mousson de SO lève une mer forte, avec de la pluie. Cyclones surtout en mai et de oct à déc.',
  },
  'cape-good-hope': {
    name: 'Cap de Bonne-Espérance',
    description:
      "Vents frais de SE en été, suite de coups de vent d'O en hiver. Le courant des Aiguilles porte au SO le long de la côte : un coup de vent de SO contre lui lève une mer dangereuse.",
  },
  caribbean: {
    name: 'Caraïbes',
    description:
      "Alizés d'E toute l'année, plus forts de déc à févr et de nouveau en été. Saison des ouragans de juin à nov. La plupart des voiliers naviguent ici de déc à avr.",
  },
  'indian-ocean-trades': {
    name: "Alizés de l'Océan Indien",
    description:
      "Alizés de SE toute l'année, plus forts de juin à sept. Des cyclones traversent la zone de nov à avr. Les voiliers en route vers l'Afrique passent entre mai et oct.",
  },
  mediterranean: {
    name: 'Méditerranée',
    description:
      "Étés peu ventés, sauf en mer Égée où le meltem souffle fort. Dépressions de oct à avr. Mistral et tramontane lèvent de brusques coups de vent dans le golfe du Lion, surtout l'hiver.",
  },
  'nat-trades': {
    name: "Alizés de l'Atlantique Nord",
    description:
      'Les alizés de NE portent les voiliers vers les Caraïbes. La plupart traversent entre fin nov et févr, une fois passée la saison des ouragans, qui dure de juin à nov.',
  },
  'nat-westerlies': {
    name: "Westerlies de l'Atlantique Nord",
    description:
      "Des dépressions filent vers l'E toute l'année, précédées de vents de SO. Coups de vent fréquents de oct à mars. Brume et glaces sur les bancs de Terre-Neuve au printemps et en début d'été.",
  },
  'npac-trades': {
    name: 'Alizés du Pacifique Nord',
    description:
      "Alizés de NE, plus réguliers de avr à oct. En hiver, des fronts et des vents de S les coupent parfois. Des ouragans venus de l'E peuvent atteindre la zone de juil à nov.",
  },
  'roaring-forties-pac': {
    name: 'Quarantièmes Rugissants Pacifique',
    description:
      "Suite de coups de vent d'O toute l'année, surtout en hiver. La houle est longue et haute, les abris sont loin. Les voiliers y passent de déc à févr, en route vers le cap Horn.",
  },
  'sat-trades': {
    name: "Alizés de l'Atlantique Sud",
    description:
      "Alizés de SE toute l'année, qui atteignent rarement le coup de vent. Les tempêtes tropicales y sont presque inconnues. C'est la route du Cap à Sainte-Hélène et au Brésil.",
  },
  'spac-trades': {
    name: 'Alizés du Pacifique Sud',
    description:
      "Alizés de SE réguliers de mai à oct, la saison de navigation. De nov à avr, ils faiblissent, avec des grains, de la pluie et un risque de cyclones dans l'O.",
  },
};
