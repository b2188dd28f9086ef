/** What holds for several passages alike. */
const iceOnBanks = 'Icebergs and fog lie on the Grand Banks, mostly from March to July.';
/**
 * Ends AN161 and AN162, the two routes past southern Greenland. This is drift ice, a different
 * danger from the icebergs on the Grand Banks, with another place and another end of season, so
 * the two sentences can’t stand in for each other; AN162 speaks of the icebergs of the Labrador
 * Sea in its own words besides. Like the other constants here it is made of whole sentences, with
 * no space at either end: the template that takes it in puts the space before it. It must be
 * declared above the table, which is built when the module loads.
 */
const greenlandIce = 'Drift ice lies off southern Greenland, often until July.';
/**
 * Ends or nearly ends seven routes that cross the stream, follow it or run beside it: AN107,
 * AN114, AN115, AN141, AN146, AN147 and AN153. Off the American coast the current runs broadly
 * north, so a northerly blows against it and makes the waves short and steep, while a southerly
 * goes with it. The advice is about the wind at the crossing, not for the whole passage. Where a
 * sentence on storms follows, as in AN141 and AN146, this one comes first: the danger of the
 * place, then the limits of the season.
 */
const gulfStream =
  'A northerly wind against the Gulf Stream raises dangerous seas: cross it with the wind from the south or west.';
/**
 * Ends IS15, IS56 and IS63, the routes that reach the south-east coast of Africa. The current runs
 * south-west there, so a south-westerly meets it head on, and the waves grow steep. Two ways out
 * are given because one may fail: a forecast without such a wind covers the start, and going close
 * inshore, where the current is weaker, is for the boat that is caught after all. “One” and “it”
 * refer to the south-westerly named at the beginning, so the parts of the sentence can’t be moved
 * or used singly.
 */
const agulhas =
  'A south-westerly against the Agulhas Current raises dangerous seas: wait for a forecast without one, or go close inshore when it comes.';
/**
 * Ends AN103, AN104 and AN109. It speaks of the height of the sea and of the months, and leaves
 * the wind to the route’s own text: AN104 already says that the wind is strongest off this coast,
 * and the constant adds when the sea is at its worst. December to March runs over the turn of the
 * year, so it is one season of four months. The name stands for this stretch of water, not for the
 * rules of the country.
 */
const colombia = 'The highest seas lie off Colombia, from December to March.';
/**
 * Used by IN24, IN25, IN26 and IN33. Three waters are named together, so that one sentence serves
 * the way up the Red Sea as well as the crossings of the Arabian Sea. The text says only that
 * attacks have happened and sends the reader to the authorities, because a fixed text can’t know
 * how things stand on the day it is read. Keep it that way: a sentence calling the area quiet or
 * dangerous today would go out of date unseen. In IN25 it comes before the reefs, which matter
 * only at the landfall.
 */
const arabianSea =
  'Ships have been attacked in the Gulf of Aden, the southern Red Sea and the Arabian Sea. Ask the authorities for the present state before planning.';
/**
 * Used by AN101, AN102 and AN106. The second sentence is word for word that of the Arabian Sea:
 * whoever rewords the one should reword the other, or readers will look for a difference that
 * isn’t meant. Trinidad is named as well as Venezuela, so a route that merely starts near there is
 * covered too. In AN106 the warning comes after the northers of Yucatán, although it concerns
 * waters at the other end of the Caribbean: shared sentences go last, whatever part of the passage
 * they belong to.
 */
const venezuela =
  'Yachts have been attacked off Venezuela and Trinidad. Ask the authorities for the present state before planning.';
/**
 * Ends every route whose key begins with PS, and also IN22, IN25, IN32, IN36, PN22 and PN31. It
 * concerns the program as much as the sea: the coast it draws has no reefs, so clear water on the
 * screen proves nothing. Should that coast ever gain them, this sentence has to change with it.
 * Arriving by day is a matter of timing: 540 miles at 5 knots take 108 hours, four and a half
 * days, so a start at eight in the morning ends at eight in the evening, in the dark. It comes
 * last, as the arrival does.
 */
const reefs = 'There are reefs that the built-in coast doesn’t show: arrive by day.';
/**
 * Ends seven routes along or towards the coasts of Spain and Portugal: AN12, AN137, AN138, AN21,
 * AN24, AN25 and AN26. No place or month is given, because the animals move; the reader is told to
 * look up the latest sightings instead. It names rudders since a boat without one can’t be
 * steered, which is something to prepare for before leaving. A new route that keeps near these
 * coasts should end with it too, whichever way it leads.
 */
const orcas =
  'Orcas have damaged the rudders of yachts off Spain and Portugal: look up where they were last seen.';
/**
 * For North Atlantic passages of early summer: AN132 to AN135, AN141, AN142 and AN153. It marks
 * both ends of the season. June is the month when tropical storms begin, so a later start meets
 * more of them, and waiting until they are over doesn’t help, because the gales have come by then.
 * “Later” counts from June, so the two sentences belong together in this order. Where the Gulf
 * Stream sentence is used as well, this one follows it. No route has both this and the sentence
 * for November.
 */
const earlyStorms =
  'In June the first tropical storms are possible. Later there are more of them, and from autumn to spring gales close the way.';
/**
 * For the passages south in autumn: AN143, AN145, AN146 and AN147. It is the counterpart of the
 * sentence for June: there the storms are about to begin, here they are about to end, and the
 * gales of winter follow closely. The gap between the two is short and moves from year to year, so
 * no date is given and the forecast decides. A route takes one of the two by its season, not by
 * its waters: AN141 and AN147 both deal with the Gulf Stream, yet the first has June and the
 * second November.
 */
const lateStorms =
  'In November late tropical storms are still possible, and soon after gales close the way: choose the days by the forecast.';

/** The passages and voyages of the catalogue, in a few sentences. Written in December 2026, from general knowledge. */
export const passages = {
  routes: {
    AN101: `Westwards before the trades and with the current, north of the islands off Venezuela. ${venezuela}`,
    AN102: `North across the trades, while the current sets the boat to the west: steer well to windward of the harbour. ${venezuela}`,
    AN103: `Before the trades the whole way, well off the South American coast. ${colombia}`,
    AN104: `West before the trades, keeping far off the coast of Colombia, where the wind is strongest. ${colombia}`,
    AN105:
      'Out of the corner of Panama on the wind, until it frees. The banks and reefs off Nicaragua and Honduras reach more than a hundred miles out: go round them, not across.',
    AN106: `West before the trades, then between the banks off Nicaragua and Jamaica. In winter, northers reach Yucatán and the Gulf of Mexico. ${venezuela}`,
    AN107: `Through the Yucatán Channel with the current that becomes the Gulf Stream. ${gulfStream}`,
    AN108:
      'South across the trades, with the sea on the beam. Wind and sea grow towards the middle, most of all in winter.',
    AN109: `South-west across the whole Caribbean, with the trades behind the beam. ${colombia}`,
    AN11: 'Across the Bay of Biscay, clear of Ushant and its streams. The sea is steepest over the edge of the continental shelf.',
    AN111:
      'A day or two with the trades behind the beam. In winter a swell from the north makes some anchorages untenable.',
    AN112:
      'North-west along the outside of the banks, with the trades on the quarter. The Bahamas are low: their reefs come before the land is seen.',
    AN113:
      'North out of the trades and through variable winds. Bermuda’s reefs reach miles to the north and west of the islands: approach from the south-east.',
    AN114: `North-west out of the trades, then across the Gulf Stream to the coast. ${gulfStream}`,
    AN115: `North with the Gulf Stream, which can add fifty miles and more to a day’s run. ${gulfStream}`,
    AN12: `Across Biscay to Cape Finisterre, then south with the Portuguese trades, the northerlies of summer. ${orcas}`,
    AN121:
      'The great crossing in the trades: south-west to about 20° N 30° W, where they are steady, then west. Before December they are often still weak.',
    AN122:
      'South-west before the north-east trades. Dust from the Sahara can hide the islands until they are close.',
    AN123: 'The shortest crossing to the Caribbean, in steadier trades than further north.',
    AN124: 'South-west past the Canaries until the trades are steady, then west before them.',
    AN125:
      'South before the northerlies, past the Selvagens, a nature reserve where landing needs a permit. Between the Canaries the wind is much stronger than outside.',
    AN126:
      'Across the doldrums and the equator into the south-east trades. Crossing the line near 28° W leaves room to pass the north-eastern corner of Brazil.',
    AN127:
      'Down the African coast before the trades, well offshore. Off Western Sahara and Mauritania there are many fishing vessels, and haze.',
    AN128:
      'North-west with a strong current, through the doldrums into the north-east trades. Off the Amazon, look out for drifting trees.',
    AN13: 'Past Cape Finisterre at a good distance, then before the Portuguese trades, which blow from the north in summer.',
    AN131:
      'North until the westerlies are found, then east along the northern side of the Azores high. The high moves: follow it by the forecast, and have fuel for calms.',
    AN132: `East along the northern side of the Azores high: too far south there is no wind, too far north there are gales. ${earlyStorms}`,
    AN133: `Across the Gulf Stream, then east with the westerlies, south of the Grand Banks. ${earlyStorms}`,
    AN134: `North-east to the south of the Grand Banks with their fog and ice, then home before the westerlies. ${earlyStorms}`,
    AN135: `North-east to the south of the Grand Banks with their fog and ice, then before the westerlies to Ireland. ${earlyStorms}`,
    AN136:
      'North out of the Azores high, then north-east with the westerlies. Shipping grows dense from the entrance of the Channel on.',
    AN137: `East in light winds at first, then across the Portuguese trades, which blow hardest along the coast in the afternoon. ${orcas}`,
    AN138: `East to the Strait of Gibraltar. A strong easterly, the levanter, can close the strait for days. ${orcas}`,
    AN139: 'North-east with the south-westerlies between the Azores high and the lows that pass Ireland.',
    AN14: 'South-west across the prevailing winds, which become light near the Azores high. Have fuel for calms.',
    AN141: `South-east across the Gulf Stream, and its eddies beyond. Bermuda’s reefs lie to the north: go round them by the east. ${gulfStream} ${earlyStorms}`,
    AN142: `South out of the fog off Nova Scotia and across the Gulf Stream. ${earlyStorms}`,
    AN143: `South through variable winds into the trades. ${lateStorms}`,
    AN144:
      'The Intracoastal Waterway leads behind the coast from Norfolk to Florida. It is sheltered and shallow, and has fixed bridges with 65 feet of clearance and less: a taller mast must go outside.',
    AN145: `South through variable winds into the trades. Make some easting first: they blow from there. ${lateStorms}`,
    AN146: `Across the Gulf Stream and east to about 65° W, then south: who turns south earlier beats against the trades. ${gulfStream} ${lateStorms}`,
    AN147: `South outside the Gulf Stream, which runs against the boat. ${gulfStream} ${lateStorms}`,
    AN148:
      'Against the trades through the Old Bahama Channel and the Windward Passage, then south across the Caribbean with the sea on the beam.',
    AN149:
      'Against the current that leaves the Yucatán Channel at several knots. Until April, northers raise a steep sea against it.',
    AN15: 'South across the Celtic Sea and Biscay, far enough to the west to have sea room in a westerly gale.',
    AN151: `East with the Gulf Stream and the westerlies, south of the Grand Banks. ${iceOnBanks}`,
    AN152: `East with the Gulf Stream and the westerlies, south of the Grand Banks, to a coast with many ships. ${iceOnBanks}`,
    AN153: `North-west across the Gulf Stream, after rounding Bermuda’s reefs by the east. ${gulfStream} ${earlyStorms}`,
    AN154: `East before the westerlies, with cold water and fog at first. ${iceOnBanks}`,
    AN155: `South-east out of the cold water into the calms of the Azores high. ${iceOnBanks}`,
    AN156: `The shortest way from America to Europe, before the westerlies. ${iceOnBanks}`,
    AN157:
      'North-east with the south-westerlies of summer, which bring fog. The tides of the Bay of Fundy can be felt far out at sea. From August on, hurricanes can come as far as Nova Scotia.',
    AN16: 'South-west across the open Atlantic, often on the wind, into the light airs of the Azores high.',
    AN161: `South-west round Cape Farewell, far off the land. Gales are frequent there, in summer too. ${greenlandIce}`,
    AN162: `South across the Labrador Sea, where icebergs drift all summer. ${greenlandIce}`,
    AN178: 'South-east across open ocean, mostly with westerlies. Leave between two lows.',
    AN18: 'Round Land’s End and the Isles of Scilly, with their traffic separation schemes, then north-west across the Celtic Sea.',
    AN19: 'Either through the Irish Sea and the strong streams of the North Channel, or round the open west coast of Ireland.',
    AN21: `Round Cape Finisterre and down the coast with the northerlies of summer. There is fog, and there are lines of fishing pots; a swell closes the bars of the rivers. ${orcas}`,
    AN22: 'West out of the Portuguese trades into the light winds of the Azores high. Have fuel for calms.',
    AN23: 'South-west before the Portuguese trades of summer, with the swell on the quarter.',
    AN24: `South before the Portuguese trades. Between the Canaries the wind is much stronger than outside. ${orcas}`,
    AN25: `Out of the strait with a fair stream, and not against a strong westerly; then with the northerlies on the beam. ${orcas}`,
    AN26: `Out of the strait with a fair stream, then south-west before the northerlies off Morocco, clear of the fishing nets along its coast. ${orcas}`,
    AN31: 'Across the North Sea, between oil and gas fields that must be given a wide berth.',
    AN32: 'North past Bear Island, through nights that hardly get dark. Drift ice can reach the coast of Svalbard in summer too: look at the ice charts, and report the voyage to the Governor of Svalbard beforehand.',
    AN33: 'North-west across open ocean between two lows. Among the Faroe Islands the tidal streams are very strong.',
    AN34: 'North from the Hebrides across open ocean. Among the Faroe Islands the tidal streams are very strong: time the arrival by them.',
    AS11: 'North-west into the south-east trades, with the cold Benguela Current. Leave Cape Town behind a front, not before one.',
    AS13: 'West before the south-east trades, which are steady and rarely strong, all year round.',
    AS25: 'Along the coast of Brazil and Uruguay, where the wind changes with each front. The pampero, a sudden south-westerly gale, comes with a dark roll of cloud.',
    AS26: 'South into the westerlies of the Southern Ocean, where gales come without much warning. Close to the coast they raise less sea.',
    IN21: 'West in the north-east monsoon, past the north of Sumatra. South of Sri Lanka the way crosses one of the busiest shipping lanes.',
    IN22: `South-west in the north-east monsoon. The currents between the atolls are strong. ${reefs}`,
    IN23: 'The north-east monsoon gives fair winds from January to March. From June to September the south-west monsoon brings gales to the Arabian Sea.',
    IN24: `In the northern half headwinds blow all year, and reefs lie on both sides. ${arabianSea}`,
    IN25: `North-west across the Arabian Sea in the north-east monsoon. ${arabianSea} ${reefs}`,
    IN26: `West across the Arabian Sea in the north-east monsoon, with quiet seas. ${arabianSea}`,
    IN27: 'North along a coast that is sheltered in the north-east monsoon. Look out for fishing nets.',
    IN28: 'Up the Strait of Malacca, beside one of the busiest shipping lanes of the world. Fishing nets, tugs with long tows and drifting wood make the nights hard.',
    IN31: 'Round Cape Comorin, where the monsoon blows hard out of the Gulf of Mannar. Many fishing boats carry no lights.',
    IN32: `South-west in the north-east monsoon, with the current. ${reefs}`,
    IN33: `South-east across the Arabian Sea, in light winds. ${arabianSea}`,
    IN34: 'East before the south-west monsoon: fast, with squalls and heavy rain.',
    IN35: 'East before the south-west monsoon, away from the ships south of Sri Lanka. Squalls bring heavy rain.',
    IN36: `Across the equator, where calms and squalls take turns. From June to September the south-east trades reach almost up to it. ${reefs}`,
    IN37: 'A short way north-east, before the south-west monsoon with its squalls.',
    IS11: 'West before the south-east trades, with a swell from the Southern Ocean on the beam.',
    IS12: 'A long run in strong trades. The swell from the Southern Ocean crosses the sea, and makes it rough.',
    IS13: 'North-west off the Australian coast into the south-east trades, then west before them.',
    IS14: 'West through the Timor Sea with light south-easterlies, clear of its oil and gas fields.',
    IS15: `West in the trades and well south of Madagascar, then across the track of the fronts. ${agulhas}`,
    IS56: `South through the Mozambique Channel, with the current on its western side. ${agulhas}`,
    IS57: 'South-west across the trades to Cap d’Ambre, where wind and current are strong: round it at a distance, or close in by day.',
    IS61: 'The westerlies blow south of 35° S. The way is sailed in summer, and gales come then too.',
    IS62: 'South into the westerlies at about 40° S, then 4,000 miles before them. Gales come in summer too, and there is no harbour on the way.',
    IS63: `From harbour to harbour round the south of Africa, between two fronts. Few harbours lie on the way. ${agulhas}`,
    IS64: 'North along the coast with the southerlies, then before the south-east trades.',
    ME1: 'Along the Spanish coast in light and changing winds. A levanter, the strong easterly, can stand against the boat for days.',
    ME2: 'East across the Ionian Sea, in summer mostly with north-westerlies.',
    PN11: 'South-west off the coast into the trades, then before them. The further south, the steadier the wind.',
    PN12: 'North until the Pacific high is passed, then east with the westerlies. A straight course leads against the trades.',
    PN13: 'Down the coast of Baja California before the north-westerlies, with few harbours on the way.',
    PN14: 'West before the trades, after some days of light winds off Mexico.',
    PN15: 'Weeks of light winds off Central America, then the trades. Have water and fuel for many days more than the distance tells.',
    PN16: 'Along the coast in mostly light winds. From October to April gales blow off the land in the Gulfs of Tehuantepec and Papagayo: cross them in a quiet spell, close inshore.',
    PN17: 'North across the trades and the calms of the Pacific high, then with westerlies into fog and cold.',
    PN18: 'North until the Pacific high is passed, then east with the westerlies.',
    PN19: 'South along an open coast with few lights. Behind the islands there is a sheltered way, with strong tidal streams.',
    PN21: 'South before the north-westerlies of summer, which blow hardest off Cape Mendocino. Fog is frequent, and most harbours have a bar.',
    PN22: `South-west before the trades, with the current. ${reefs}`,
    PN23: 'Across the South China Sea at the end of the north-east monsoon, on a reach. There are many ships and fishing boats.',
    PN24: 'The trades blow between 10° and 20° N. West of 180° there are typhoons in any month, most from July to October.',
    PN25: 'North-east with the warm Kuroshio to about 42° N, then east with the westerlies, often in fog. Typhoons are possible at the start: leave when one has passed, never ahead of one. Later there are more of them, and in winter gales close the way.',
    PN31: `North out of the trades, across the path of the typhoons and into the strong Kuroshio. ${reefs}`,
    PS102: `South out of the trades, across the track of the highs and lows: arrive in New Zealand before the next front. ${reefs}`,
    PS103: `North behind a front, into the trades. ${reefs}`,
    PS104: `North-east behind a front, keeping to the east until the trades are met. ${reefs}`,
    PS105: `West before the trades. ${reefs}`,
    PS106: `West before the trades, south of New Caledonia and clear of the reefs in the Coral Sea. ${reefs}`,
    PS107: `West in the trades, south of the reefs in the Coral Sea. ${reefs}`,
    PS11: `South-west through light winds and squalls, with currents that change. ${reefs}`,
    PS12: `South-west until the south-east trades are steady, then west before them for some three weeks. ${reefs}`,
    PS13: `Past the Galapagos into the south-east trades: about four weeks at sea without a harbour. ${reefs}`,
    PS14: `South across the trades, often on the wind. Easter Island has no sheltered harbour: somebody must stay on board. ${reefs}`,
    PS15: `West along the southern edge of the trades, where the wind changes, past Pitcairn. ${reefs}`,
    PS16: `North-west in the trades, south of the Tuamotus and their currents. ${reefs}`,
    PS17: `South-west in the trades, round the north of the Tuamotus. ${reefs}`,
    PS18: `West in the trades, which give way to rain and changing winds now and then. ${reefs}`,
    PS21: `West in the trades, past Beveridge Reef, which is awash. ${reefs}`,
    PS22: `South out of the trades, across the track of the highs and lows: arrive in New Zealand before the next front. ${reefs}`,
    PS23: `West in the trades through the Lau Islands, where many reefs lie apart from any land. ${reefs}`,
  } as Readonly<Record<string, string>>,

  voyages: {
    A10a: 'The first step out into the Atlantic, and the start of many longer voyages.',
    A10b: 'Three years, three crossings to the Caribbean and three ways home: by Bermuda, by the United States and by Newfoundland.',
    A15a: 'A summer in Ireland, Spain and the Azores, and on to the Canaries before winter.',
    A15b: 'South in summer, across with the trades after the storm season, and along the islands to the Virgins.',
    A15c: 'Round the North Atlantic in a year: with the trades to the Caribbean, and home with the westerlies by Bermuda and the Azores.',
    A15e: 'A summer in the far north. Ice decides how far it leads.',
    A16a: 'Out of the Mediterranean in summer or autumn, and across when the trades are steady.',
    A16b: 'Out of the Mediterranean and across the Atlantic to Panama.',
    A16c: 'From the Mediterranean round the North Atlantic and home, with a spring and summer in North America.',
    A18a: 'To Europe in one passage, with the westerlies.',
    A18b: 'To Europe in early summer, and back with the trades in winter.',
    A19b: 'South to the Caribbean by Bermuda. The storm season lies between the two passages: spend it elsewhere.',
    A1b: 'Home to the Channel in spring, by Bermuda and the Azores.',
    A1c: 'Home to Portugal in spring, by the Azores.',
    A1d: 'To Panama, and so to the Pacific, before the storm season begins.',
    A1f: 'Along the islands to the United States, before the storm season begins.',
    A20a: 'A short summer in ice and fog, in the wake of the Norsemen.',
    I1a: 'From Thailand to Cape Town by the islands of the Indian Ocean, outside their cyclone season.',
    P1a: 'Round the high of the North Pacific in one summer, with the winds that circle it.',
    P2a: 'The islands of the South Pacific in one season, then south before the cyclones come.',
    W1a: 'Round the world with the trades, by Panama and the Cape of Good Hope. It takes about four years, with the cyclone seasons spent out of the storms’ reach.',
  } as Readonly<Record<string, string>>,
};
