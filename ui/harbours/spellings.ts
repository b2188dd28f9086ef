/** The states and provinces with a coast, the Great Lakes' too, by the letters that people write behind a town: "Newport RI". */
const STATES: Readonly<Record<string, string>> = {
  US: `AL Alabama, AK Alaska, CA California, CT Connecticut, DE Delaware, FL Florida, GA Georgia, HI Hawaii, IL Illinois, IN Indiana,
    LA Louisiana, ME Maine, MD Maryland, MA Massachusetts, MI Michigan, MN Minnesota, MS Mississippi, NH New Hampshire, NJ New Jersey,
    NY New York, NC North Carolina, OH Ohio, OR Oregon, PA Pennsylvania, RI Rhode Island, SC South Carolina, TX Texas, VA Virginia,
    WA Washington, WI Wisconsin`,
  CA: `BC British Columbia, MB Manitoba, NB New Brunswick, NL Newfoundland and Labrador, NS Nova Scotia, NT Northwest Territories,
    NU Nunavut, ON Ontario, PE Prince Edward Island, QC Quebec`,
  AU: `NSW New South Wales, NT Northern Territory, QLD Queensland, SA South Australia, TAS Tasmania, VIC Victoria,
    WA Western Australia`,
};

/** By country and state: "US Rhode Island". */
const states = new Map(
  Object.entries(STATES).flatMap(([country, list]) =>
    list.split(/,\s+/).map((state) => [`${country} ${state.replace(/^\w+ /, '')}`, state] as const),
  ),
);

interface Names {
  name: string;
  otherNames?: readonly string[];
  country?: string;
  region?: string;
}

/** What else people type for a place, by how names are written in its country. */
export function spellingsOf({ name, otherNames = [], country = '', region }: Names) {
  const names = country === 'GR' ? [name, ...otherNames].filter((other) => /[oó]$/.test(other)) : [];
  return {
    otherNames: [...otherNames, ...names.map((modern) => `${modern}n`)], // charts still have "Lavrion" for "Lávrio"
    // Without a region it is the only place of its name in the country, and whichever state is typed is its own.
    states: region ? states.get(`${country} ${region.split(', ').at(-1)}`) : STATES[country],
  };
}
