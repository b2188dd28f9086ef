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
    {
      name: 'geo-knows-no-other-feature',
      severity: 'error',
      from: { path: '^ui/geo/' },
      to: { path: '^ui/', pathNot: '^ui/(core|geo)/' },
    },
    {
      name: 'only-the-shell-is-above-features',
      severity: 'error',
      from: { path: '^ui/', pathNot: '^ui/(app|page)/' },
      to: { path: '^ui/app/' },
    },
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
