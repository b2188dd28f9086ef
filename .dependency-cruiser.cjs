/**
 * The layers of features, lowest first. A feature may import only from lower ones. A feature that isn't listed is at the top: it
 * may import all of these, and no other feature may import it.
 */
const LAYERS = [
  ['geo'],
  ['planning'],
  ['climate', 'harbours', 'onboard'],
  ['charts', 'countries', 'weather'],
  ['ocean'],
  ['routing'],
  ['ahead', 'catalogue', 'course'],
  ['logbook'],
  ['briefing', 'safety'],
  ['shelter', 'traffic', 'warnings'],
  ['agent'],
];

const layerRules = [...LAYERS, null].map((layer, i) => ({
  name: layer ? `${layer.join('-')}-import-lower-layers-only` : 'top-features-import-no-other-top-feature',
  severity: 'error',
  from: layer
    ? { path: `^ui/(${layer.join('|')})/` }
    : { path: '^ui/([^/]+)/', pathNot: `^ui/(core|app|page|${LAYERS.flat().join('|')})/` },
  to: { path: '^ui/', pathNot: `^ui/(core|$1|${LAYERS.slice(0, i).flat().join('|') || '$1'})/` },
}));

/** Import rules. ARCHITECTURE.md has a diagram of them. */
module.exports = {
  forbidden: [
    {
      name: 'no-circular-imports',
      severity: 'error',
      from: {},
      to: { circular: true },
    },
    {
      name: 'common-imports-only-common',
      severity: 'error',
      from: { path: '^common/' },
      to: { path: '^(host|offline|ui|content|tools|test)/' },
    },
    {
      name: 'host-and-offline-import-only-common',
      severity: 'error',
      from: { path: '^(host|offline)/' },
      to: { path: '^(ui|content|tools|test)/' },
    },
    {
      name: 'core-imports-no-feature',
      severity: 'error',
      from: { path: '^ui/core/' },
      to: { path: '^ui/', pathNot: '^ui/core/' },
    },
    ...layerRules,
    {
      name: 'logic-imports-no-views',
      comment: 'A .ts file must also run in workers and unit tests, which have no page.',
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
