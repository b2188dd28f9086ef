import { DAY_MS } from '../../../common/utcTime';
import type { StandIn } from '../standin';

// Stand-ins for the offices that publish navigational warnings, each in its own format.

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** Formats the time of issue as the services do: "081200 UTC Dec 26". */
function issued(daysAgo: number): string {
  const date = new Date(Date.now() - daysAgo * DAY_MS);
  const day = String(date.getUTCDate()).padStart(2, '0');
  return `${day}1200 UTC ${MONTHS[date.getUTCMonth()]} ${date.getUTCFullYear() % 100}`;
}

const year = () => new Date().getUTCFullYear();

/** Fictitious warnings. */
const BRITISH: readonly [number: number, daysAgo: number, text: string][] = [
  [231, 1, 'ENGLISH CHANNEL.\nDangerous wreck located 50-12.5N 001-32.0W. Wide berth requested.'],
  [
    229,
    2,
    'NORTH SEA. Firing exercises 0800 to 1600 UTC daily until further notice in area bounded by 54-30N 000-30E, 54-30N 001-10E, 54-10N 001-10E and 54-10N 000-30E.',
  ],
  [225, 6, 'CELTIC SEA. Light-buoy 50-03.4N 006-04.2W unlit.'],
  [
    214,
    30,
    'NORTH SEA. RIGLIST. Positions at 0500 UTC:\n53-29.4N 004-11.7E RIG ALPHA\n55-29.2N 005-06.5E RIG BRAVO\n57-11.8N 001-54.8E RIG CHARLIE',
  ],
  [190, 240, 'GMDSS. Coast radio station off air for maintenance.'],
];

export const ukhoWarnings: StandIn = {
  answer: () => ({
    type: 'text/html; charset=utf-8',
    body: `<!doctype html><html><body><table><thead><tr><th>Reference</th><th>Date</th></tr></thead><tbody>${BRITISH.map(
      ([number, daysAgo, text]) => `
<tr><td>NAVAREA 1 ${number}/${year() % 100}</td><td>${issued(daysAgo)}</td></tr>
<tr><td colspan="2"><pre class="warning-description">${text}</pre></td></tr>`,
    ).join('')}</tbody></table></body></html>`,
  }),
};

export const kystverketWarnings: StandIn = {
  answer: () => ({
    type: 'text/html; charset=utf-8',
    body: `<html><body><table><tr><td><table>
<tr><td>Number:</td><td>88/${year() % 100}</td></tr><tr><td>Date:</td><td>${issued(3)}</td></tr>
<tr><td>Warning:</td><td>BARENTS SEA.<br>Drifting mine reported 71-20N 028-10E at 0600 UTC.</td></tr>
</table></td></tr></table></body></html>`,
  }),
};

export const portugalWarnings: StandIn = {
  answer: ({ path }) => ({
    body: {
      type: 'FeatureCollection',
      features: path.includes('coastal')
        ? [
            {
              type: 'Feature',
              id: 7,
              geometry: {
                type: 'Polygon',
                coordinates: [
                  [
                    [-9.6, 38.4],
                    [-9.2, 38.4],
                    [-9.2, 38.2],
                    [-9.6, 38.2],
                    [-9.6, 38.4],
                  ],
                ],
              },
              properties: { anav: `ANAV NR 412/${year() % 100}`, title: 'EXERCICIOS DE TIRO' },
            },
          ]
        : [],
    },
  }),
};

/** Always fails, so that the tests also cover a list that lacks one source. */
export const ngaWarnings: StandIn = {
  answer: () => ({ status: 503, body: 'Service Unavailable' }),
};

export const shomNavarea: StandIn = {
  answer: () => ({
    body: `AVIS EN VIGUEUR\nNAVAREA II 301/${year()}\nBAY OF BISCAY. Container adrift 45-10N 003-20W.\n`,
  }),
};

export const shomCoastal: StandIn = {
  answer: () => ({
    type: 'application/xml',
    body: `<s:Dataset xmlns:s="urn:s"><s:member><s:id>42</s:id><s:title>Bouée éteinte</s:title>
<s:information>Bouée éteinte devant Brest</s:information><s:pos>48.30 -4.70</s:pos></s:member></s:Dataset>`,
  }),
};
