// Sentences that several countries share, as of 2025.
const unitedStates =
  'The visa waiver doesn’t hold on a private yacht, so most foreigners need a visa. Report your arrival to Customs and Border Protection at once.';
/**
 * The whole formalities entry of nine places, from French Polynesia to St Martin, so a change of
 * wording reaches all of them. It says "It" instead of a name and therefore makes sense only
 * beside the name of the place. It is the exception to the general `schengen` text, by which
 * arrivals from another Schengen country mostly go unchecked: a skipper from mainland France could
 * otherwise take the passage for a domestic one. It is silent on the European Union, because the
 * nine differ there: Martinique belongs to it, New Caledonia doesn't.
 */
const frenchOverseas =
  'It belongs to France, but not to Schengen: clear in from everywhere, European France included.';
/**
 * The whole formalities entry of Israel, Lebanon, Libya and Russia. It passes no judgement on the
 * country and sends the reader to the current advice of their own government, so it stays valid
 * when that advice changes or differs between nationalities. "There" stands for the country, which
 * the sentence doesn't name. An entry is a single string: a rule for just one of the four has to
 * be joined to this sentence in that country's entry, since adding it here would show it for the
 * other three too.
 */
const askAtHome = 'First look up whether your own government advises against travelling there.';
/**
 * The whole formalities entry of the Maldives and Sri Lanka. It suits only countries where an
 * agent is compulsory. Where one is merely usual, as in Turkey or Indonesia, the entry has softer
 * words of its own, and the Galapagos Islands have their own because a clean hull is demanded as
 * well. Like the other shared sentences it must stay above `countries`: the object reads these
 * constants while the module loads, and a `const` read before its declaration throws.
 */
const agent = 'Yachts clear in through an agent only: have one before you arrive.';

/** The guide to the destination countries, in sentences that hold for years. Written in December 2026, of the rules of 2025. */
export const countries = {
  everywhere:
    'Hoist flag Q on entering the country’s waters, go to a port of entry first, and let nobody ashore until all is cleared. Only the skipper may go to report, and only where the officers don’t come on board. Have the papers at hand. Rules change: ask the authorities before you sail.',
  schengen:
    'The country is in Schengen. As a rule, who comes from another Schengen country isn’t checked as from abroad: flag Q and stamps are for arrivals from outside. Customs go by the European Union instead, which Norway and Iceland aren’t part of. Citizens of countries outside Schengen and the Union may stay at most 90 days in any 180, unless they have a residence permit or a long-stay visa.',
  eu: 'A yacht registered outside the European Union, of an owner who lives outside it, may stay in the Union for 18 months free of duty and VAT. Yachts under a flag of the Union carry proof of their VAT status.',

  introduction: {
    albania:
      'A coast on the Adriatic and the Ionian Sea, between Montenegro and Greece. Sarandë lies just across the strait from Corfu.',
    algeria:
      'A long coast between Morocco and Tunisia, with high land close behind it. Yachts mostly lie in commercial and fishing ports.',
    bulgaria:
      'The western shore of the Black Sea, between Romania and Turkey. Varna and Burgas each lie in a wide bay.',
    croatia:
      'More than a thousand islands and islets along the eastern shore of the Adriatic, most of them close together and near the mainland.',
    cyprus: 'The easternmost of the large Mediterranean islands, south of Turkey.',
    egypt: 'Two coasts, on the Mediterranean and on the Red Sea, joined by the Suez Canal.',
    georgia: 'The eastern end of the Black Sea, with the Caucasus behind it.',
    gibraltar:
      'A British territory on the northern side of the strait, with Spain around its bay. Wind and stream decide when to pass through the strait.',
    greece:
      'The Ionian islands in the west, and the many island groups of the Aegean in the east. The Corinth Canal joins the two seas.',
    israel:
      'A mostly straight, open coast on the Mediterranean, where yachts lie in marinas, and Eilat on the Red Sea.',
    italy:
      'Coasts on the Ligurian, Tyrrhenian, Ionian and Adriatic Seas, with Sardinia, Sicily and many small islands.',
    lebanon: 'A short coast at the eastern end of the Mediterranean, below high mountains.',
    libya: 'A long, mostly low coast on both sides of the Gulf of Sidra.',
    malta: 'Malta, Comino and Gozo, south of Sicily. The harbours around Valletta are large and deep.',
    monaco: 'Two harbours below steep hills, on the coast between Nice and Italy.',
    montenegro:
      'The Bay of Kotor, which reaches far in between high mountains, and an open coast south of it.',
    romania: 'A low coast on the Black Sea, with the delta of the Danube in the north.',
    russia: 'Ports on seas far apart: the Baltic, the Black Sea and the Pacific.',
    slovenia: 'A short coast at the northern end of the Adriatic, between Italy and Croatia.',
    greenland: 'Deep fjords, ice in the water, and long ways between settlements.',
    iceland:
      'An island just south of the polar circle. The fjords of the west, north and east give shelter; the south coast is low and open, with few harbours.',
    'united-kingdom': 'Strong tides around most of the coast, from the Channel to the islands of Scotland.',
    azores:
      'Nine volcanic islands in the middle of the North Atlantic, the usual stop on the way from the Caribbean to Europe.',
    'canary-islands':
      'High volcanic islands off Morocco, where many yachts wait for the trade wind before they cross the Atlantic.',
    'cape-verde-islands':
      'Ten volcanic islands in the trade wind, some 300 miles off Senegal: a stop on the way across the Atlantic.',
    'ascension-island':
      'A lone volcanic island in the middle of the South Atlantic, with an open anchorage off Georgetown.',
    gambia: 'A river that can be sailed far inland, with Senegal on both sides of the country.',
    'antigua-and-barbuda':
      'Antigua has many sheltered bays; Barbuda, to the north of it, is low and lies among reefs.',
    bermuda: 'A small group of islands some 600 miles off the American coast, within wide reefs.',
    nicaragua: 'Two coasts, on the Pacific and on the Caribbean.',
    panama: 'Two coasts joined by the canal, with the San Blas Islands on the Caribbean side.',
    argentina: 'From the wide Río de la Plata to the Beagle Channel, a long coast with few shelters.',
    brazil: 'One of the longest coasts in the world, from French Guiana to Uruguay.',
    chile:
      'A long open coast in the north, and channels between thousands of islands in the south, down to Cape Horn.',
    colombia:
      'Two coasts, on the Caribbean and on the Pacific, and the island of San Andrés far out off Nicaragua.',
    ecuador: 'A coast on the equator. The Galapagos Islands belong to it, with rules of their own.',
    'falkland-islands':
      'Two large islands and hundreds of small ones, in the strong westerlies of the South Atlantic.',
    'galapagos-islands': 'Volcanic islands on the equator, a national park, some 500 miles off Ecuador.',
    peru: 'A desert coast along the cold Humboldt Current, with few sheltered harbours.',
    hawaii: 'High volcanic islands in the trade wind, in the middle of the North Pacific.',
    australia:
      'A continent that reaches from the Great Barrier Reef, in the tropics, to Tasmania in the westerlies.',
    'cook-islands': 'Fifteen islands far apart in the South Pacific, with small harbours or none.',
    fiji: 'More than 300 islands, many of them within reefs.',
    'french-polynesia':
      'Five archipelagos over more than a thousand miles: high islands such as the Marquesas, and the low atolls of the Tuamotus.',
    'new-zealand':
      'Two large islands. The bays of the north-east are where most yachts from the tropics arrive.',
    tonga:
      'Sheltered waters among the islands of Vava’u in the north, reefs in the middle, and Tongatapu in the south.',
    vanuatu: 'A chain of some eighty islands, several of them with active volcanoes.',
    indonesia: 'Thousands of islands on both sides of the equator, from Sumatra to New Guinea.',
    japan: 'Four main islands and thousands of small ones, from cold Hokkaido to the subtropical south.',
    macau: 'A small territory on the western side of the Pearl River’s mouth, opposite Hong Kong.',
    malaysia: 'The peninsula between the Strait of Malacca and the South China Sea, and the north of Borneo.',
    singapore: 'An island on one of the busiest straits in the world.',
    thailand: 'The Andaman Sea with Phuket in the west, and the Gulf of Thailand in the east.',
    maldives: 'A long double chain of atolls, none of which rises more than a few metres above the sea.',
    'sri-lanka': 'A large island off the southern tip of India, on the way between the Red Sea and Malacca.',
    chagos: 'Atolls in the middle of the Indian Ocean, with a military base on Diego Garcia.',
    madagascar: 'A very large island. The sheltered bays and islands lie in the north-west, around Nosy Be.',
    mauritius: 'A high island within a reef, and the smaller Rodrigues some 300 miles east of it.',
    reunion: 'A high volcanic island with a steep shore and no natural harbour.',
    seychelles: 'High granite islands around Mahé, and low coral islands far to the south-west.',
    'south-africa':
      'Harbours far apart, on a coast where the Agulhas Current runs against south-westerly gales and raises dangerous seas.',
  } as Readonly<Record<string, string>>,

  formalities: {
    albania:
      'Albania is in neither the European Union nor Schengen: clear in also after the few miles from Corfu, and clear out before you go back.',
    algeria: 'Ask an Algerian consulate about visas for all on board before you sail.',
    bulgaria:
      'Who comes from Romania stays within Schengen; who comes from Turkey or Georgia arrives from outside.',
    croatia:
      'A fee for safety at sea is paid before cruising. Who comes from Montenegro or Albania arrives from outside Schengen.',
    cyprus:
      'Cyprus is in the European Union but not in Schengen: clear in from everywhere, Greece included. The Republic holds the ports in the north of the island closed; calling there first can be punished.',
    egypt: 'The Suez Canal has formalities of its own, besides those of the country.',
    georgia:
      'Georgia is in neither the European Union nor Schengen: clear in from everywhere, Bulgaria and Romania included.',
    gibraltar:
      'Gibraltar isn’t part of Spain. In 2025 the United Kingdom and the European Union agreed on new rules for the border between the two: ask which hold now.',
    greece:
      'Boats over 7 m pay a cruising tax. Who comes from Turkey or Albania arrives from outside Schengen, however short the way.',
    israel: askAtHome,
    italy: 'Who comes from Tunisia, Albania or Montenegro arrives from outside Schengen.',
    lebanon: askAtHome,
    libya: askAtHome,
    malta: 'Who comes from Tunisia or Libya arrives from outside Schengen.',
    monaco: 'Monaco isn’t in the European Union, but forms a customs union with France.',
    montenegro:
      'A fee for safety at sea is paid before cruising. Montenegro is in neither the European Union nor Schengen: clear in also after the few miles from Croatia.',
    romania:
      'Who comes from Bulgaria stays within Schengen; who comes from Turkey or Georgia arrives from outside.',
    russia: askAtHome,
    slovenia: 'Who comes from Italy or Croatia stays within Schengen.',
    greenland:
      'Greenland belongs to the Kingdom of Denmark, but neither to the European Union nor to Schengen: clear in from everywhere, Iceland and Denmark included.',
    'faroe-islands':
      'The Faroes belong to the Kingdom of Denmark, but neither to the European Union nor to Schengen: ask before you sail, also when you come from Denmark.',
    iceland:
      'Iceland is in Schengen but not in the European Union: its customs rules apply to boats from the Union, too.',
    norway:
      'Norway is in Schengen but not in the European Union: its customs rules apply to boats from the Union, too.',
    'united-kingdom':
      'Report the voyage to Border Force before you leave for the United Kingdom. It is in neither the European Union nor Schengen.',
    azores:
      'The islands are part of Portugal, and with it of the European Union and Schengen. Who comes from the Caribbean, America or Bermuda arrives from outside.',
    'canary-islands':
      'The islands are part of Spain, and with it of the European Union and Schengen, but have taxes of their own. Who comes from Morocco arrives from outside.',
    'cape-verde-islands':
      'Cape Verde is a country of its own: clear in also when you come from the Canary Islands, and before you visit other islands.',
    'ascension-island':
      'The island is a British territory with an administration of its own: ask it for leave before you sail.',
    gambia: 'Clear in at Banjul before you go up the river. Senegal, on both sides, is another country.',
    'antigua-and-barbuda': 'The ports listed here all lie on Antigua: call there before Barbuda.',
    bermuda: 'Call Bermuda Radio before the last 30 miles.',
    nicaragua: 'Corinto and San Juan del Sur lie on the Pacific, Bluefields on the Caribbean.',
    panama: 'The canal has formalities of its own, besides those of the country.',
    argentina:
      'In the Beagle Channel the border with Chile is near: clear out of the one before you clear in to the other.',
    brazil: 'Ask a Brazilian consulate about visas for all on board before you sail.',
    chile: 'Each leg needs the navy’s leave. Easter Island, with Hanga Roa, is part of Chile.',
    colombia: 'San Andrés is part of Colombia, though it lies off Nicaragua.',
    ecuador: 'Leave to visit the Galapagos Islands is a matter apart, and only an agent can get it.',
    'falkland-islands': 'The islands are a British territory with customs of their own: clear in at Stanley.',
    'galapagos-islands': 'Yachts are admitted only through an agent, and with a clean hull.',
    peru: 'Ask a Peruvian consulate about visas for all on board before you sail.',
    hawaii: unitedStates,
    'united-states': unitedStates,
    'puerto-rico': unitedStates,
    'us-virgin-islands': unitedStates,
    guam: unitedStates,
    canada: 'Report by telephone on arrival.',
    mexico: 'The boat needs an import permit.',
    bahamas: 'The boat needs a cruising permit.',
    turkey: 'Yachts need a transit log, which they mostly get through an agent.',
    australia:
      'Almost every foreigner needs a visa beforehand. Give notice at least 12 hours before you arrive. The boat is inspected for pests.',
    'cook-islands':
      'Clear in at Avatiu, on Rarotonga, or Arutanga, on Aitutaki, before you visit other islands.',
    fiji: 'Give notice at least 48 hours before you arrive.',
    'french-polynesia': frenchOverseas,
    'new-caledonia': frenchOverseas,
    guadeloupe: frenchOverseas,
    martinique: frenchOverseas,
    'french-guiana': frenchOverseas,
    mayotte: frenchOverseas,
    reunion: frenchOverseas,
    'st-barthelemy': frenchOverseas,
    'st-martin': frenchOverseas,
    'new-zealand':
      'Give notice at least 48 hours before you arrive, come with a clean hull, and go only to an approved place of first arrival.',
    tonga: 'Give notice at least 24 hours before you arrive.',
    vanuatu: 'Give notice at least 24 hours before you arrive.',
    indonesia: 'Many yachts clear in through an agent: ask before you sail whether you need one.',
    japan: 'Only open ports may be called at freely. For every other one you need leave beforehand.',
    macau: 'Macau has a border of its own, also with Hong Kong and with the rest of China.',
    malaysia:
      'Sabah and Sarawak, on Borneo, have their own passport control, also when you come from the peninsula.',
    singapore:
      'Indonesia and Malaysia are only a few miles away: clear out of the one before you clear in to the other.',
    thailand: 'Who comes from Malaysia clears out there first, also for the short way from Langkawi.',
    maldives: agent,
    'sri-lanka': agent,
    chagos:
      'There is no port of entry. A permit is needed beforehand, and Diego Garcia is closed. In 2025 it was agreed that the islands pass to Mauritius: ask who issues the permit now.',
    madagascar: 'Ask for permission to enter beforehand (rule of 2024).',
    mauritius: 'Port Mathurin lies on Rodrigues, which is part of Mauritius.',
    seychelles: 'Clear in at Port Victoria, on Mahé, before you visit other islands.',
    'south-africa': 'Leaving one port for the next is reported too.',
  } as Readonly<Record<string, string>>,
};
