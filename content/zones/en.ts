/** The weather of the named sailing regions through the year. */
export const zones = {
  'azores-high':
    'In summer the high brings light and variable winds. From October to April depressions pass close by, with strong south-westerlies. Yachts bound for Europe call here in May and June.',
  'bay-of-bengal':
    'The gentle north-east monsoon of November to March is the sailing season. From June to September the south-west monsoon brings strong wind, rain and rough seas. Cyclones form mostly in May and from October to December.',
  'cape-good-hope':
    'Fresh south-easterlies blow in summer, and westerly gales follow one another in winter. The Agulhas Current sets south-west along the coast. A south-westerly gale against it raises dangerous seas.',
  caribbean:
    'Easterly trade winds blow all year, freshest from December to February and again in summer. The hurricane season lasts from June to November. Most yachts sail here from December to April.',
  'indian-ocean-trades':
    'South-east trade winds blow all year, strongest from June to September. Cyclones cross the area from November to April. Yachts bound for Africa pass between May and October.',
  mediterranean:
    'Summers are light, but for the Meltemi that blows hard in the Aegean. Depressions pass from October to April. Mistral and Tramontane raise sudden gales in the Gulf of Lion, mostly in winter.',
  'nat-trades':
    'North-east trade winds carry yachts to the Caribbean. Most cross between the end of November and February. The hurricane season lasts from June to November.',
  'nat-westerlies':
    'Depressions travel eastwards all year, with south-westerly winds ahead of them. Gales are frequent from October to March. Fog and ice drift over the Grand Banks in spring and early summer.',
  'npac-trades':
    'North-east trade winds are steadiest from April to October. In winter, fronts and southerly winds break them at times. Hurricanes from the east may reach the area from July to November.',
  'roaring-forties-pac':
    'Westerly gales follow one another all year, most of all in winter. The swell is long and high, and shelter is far away. Yachts pass on their way to Cape Horn from December to February.',
  'sat-trades':
    'South-east trade winds blow all year and seldom reach gale force. Tropical storms are almost unknown. The road from Cape Town to Saint Helena and Brazil runs through here.',
  'spac-trades':
    'South-east trade winds blow steadily from May to October, the sailing season. From November to April they falter. Squalls and rain are then frequent, and cyclones may pass in the west.',
};
