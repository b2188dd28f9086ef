/**
 * The floors of the features, the lowest first. A feature imports from lower floors only. One that isn't listed stands on
 * top: it may import all of these, and nobody imports it.
 */
const FLOORS = [
  ['geo'],
  ['planning'],
  ['climate', 'harbours', 'onboard'],
  ['charts', 'countries', 'weather'],
  ['ocean'],
  ['routing'],
  ['ahead', 'catalogue', 'course', 'logbook'],
  ['briefing', 'safety'],
  ['agent', 'shelter', 'traffic', 'warnings'],
];

const floorRules = [...FLOORS, null].map((floor, i) => ({
  name: floor ? `${floor.join('-')}-import-lower-floors-only` : 'top-features-stand-alone',
  severity: 'error',
  from: floor
    ? { path: `^ui/(${floor.join('|')})/` }
    : { path: '^ui/([^/]+)/', pathNot: `^ui/(core|app|page|${FLOORS.flat().join('|')})/` },
  to: { path: '^ui/', pathNot: `^ui/(core|$1|${FLOORS.slice(0, i).flat().join('|') || '$1'})/` },
}));

/** Who may import whom. The picture of these rules stands in ARCHITECTURE.md. */
module.exports = {
  forbidden: [
    {
      name: 'no-circles',
      severity: 'error',
      from: {},
      to: { circular: true },
    },
    {
      name: 'common-imports-nothing-of-ours',
      severity: 'error',
      from: { path: '^common/' },
      to: { path: '^(host|offline|ui|content|tools|test)/' },
    },
    {
      name: 'host-and-offline-stand-alone',
      severity: 'error',
      from: { path: '^(host|offline)/' },
      to: { path: '^(ui|content|tools|test)/' },
    },
    {
      name: 'core-knows-no-feature',
      severity: 'error',
      from: { path: '^ui/core/' },
      to: { path: '^ui/', pathNot: '^ui/core/' },
    },
    ...floorRules,
    {
      name: 'logic-knows-no-views',
      comment: 'A .ts file runs in a worker and in a test as it is.',
      severity: 'error',
      from: { path: '^(ui|common)/.*[.]ts$', pathNot: '[.]test[.]ts$|^ui/core/kit/theme[.]ts$' },
      to: { path: '[.]tsx$|node_modules/(leaflet|react-leaflet|@mantine)/' },
    },
  ],
  options: {
    tsPreCompilationDeps: true,
    doNotFollow: { path: 'node_modules' },
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: { extensions: ['.ts', '.tsx', '.js', '.mjs', '.json', '.css'] },
  },
};
