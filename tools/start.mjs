// Opens Brivanta. With --dev the page comes straight from its sources and follows every change.
import { spawn } from 'node:child_process';
import { build, hostProgram, isBuilt } from './build.mjs';
import { setUp } from './setup.mjs';

const dev = process.argv.includes('--dev');

setUp();
if (dev) await build({ page: false });
else if (!isBuilt()) {
  console.log('Building Brivanta...');
  await build();
}

const host = spawn(process.execPath, [hostProgram, ...process.argv.slice(2)], { stdio: 'inherit' });
// The terminal sends Ctrl+C to the host as well; it ends in its own time, and this program with it.
process.on('SIGINT', () => {});
process.on('SIGTERM', () => host.kill('SIGTERM'));
host.on('exit', (code, signal) => process.exit(code ?? (signal === 'SIGINT' ? 130 : 1)));
