// Runs all checks for `npm test` and CI, also after a failure. The last line counts the tests of all of them.
import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { root, setUp, setUpTestBoat, setUpTestPrograms, setUpTestShipDetection } from './setup.mjs';

await setUp({ forDevelopers: true });
setUpTestBoat();
setUpTestPrograms();
setUpTestShipDetection();

const reports = join(root, '.cache/reports');
rmSync(reports, { recursive: true, force: true });
mkdirSync(reports, { recursive: true });
const report = (name) => join(reports, `${name}.json`);
const total = { passed: 0, failed: 0 };

/** Runs one check. With `readCounts` its tests are counted; without, a failure counts as one failed test. */
function check(name, command, readCounts) {
  const started = Date.now();
  console.log(`\n== ${name}`);
  const { status } = spawnSync(command, {
    cwd: root,
    env: {
      ...process.env,
      NO_COLOR: '1',
      FORCE_COLOR: undefined,
      PLAYWRIGHT_JSON_OUTPUT_FILE: report('e2e'),
    },
    shell: true,
    stdio: ['ignore', 'inherit', 'inherit'],
  });
  const { passed, failed } = countTests(readCounts);
  total.passed += passed;
  total.failed += status === 0 ? failed : Math.max(failed, 1);
  console.log(`   ${status === 0 ? 'good' : 'FAILED'}, ${((Date.now() - started) / 1000).toFixed(1)} s`);
  return status === 0;
}

/** Counts from a check's report. A crashed run has no report, and its exit code then counts as one failure. */
function countTests(readCounts) {
  try {
    return readCounts?.() ?? { passed: 0, failed: 0 };
  } catch {
    return { passed: 0, failed: 0 };
  }
}

/** Lists the tests in a Playwright suite that failed first and passed when repeated. */
const flakyTests = ({ suites = [], specs = [] }) => [
  ...suites.flatMap(flakyTests),
  ...specs
    .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
    .map(({ file, line, title }) => `${file}:${line} ${title}`),
];

const readReport = (name) => JSON.parse(readFileSync(report(name), 'utf8'));

check('Format and lint', 'npx biome check .');
check('Types', 'npm run -s types');
check('Import rules', 'npm run -s rules');
check(
  'Unit tests',
  `npx vitest run --reporter=dot --reporter=json --outputFile.json="${report('unit')}"`,
  () => {
    const { numPassedTests, numFailedTests } = readReport('unit');
    return { passed: numPassedTests, failed: numFailedTests };
  },
);
const flaky = [];
if (check('Build', `"${process.execPath}" tools/build.mjs`)) {
  check('What loads at the start', `"${process.execPath}" tools/run.mjs tools/startSize.ts`);
  check('End-to-end tests', 'npx playwright test --reporter=line,json', () => {
    const { stats, suites } = readReport('e2e');
    flaky.push(...flakyTests({ suites }));
    return { passed: stats.expected + stats.flaky, failed: stats.unexpected };
  });
} else console.log('\n== End-to-end tests\n   not run, because the build failed');

if (flaky.length > 0) console.log(`\nPassed at the second try only:\n${flaky.join('\n')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed ? 1 : 0);
