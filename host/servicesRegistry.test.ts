/*
 * Checks the registry against a real child process, not a mock of the system calls. Both tests
 * share the module's single map of services, so the exact list in the first one holds only while
 * nothing else has been registered before it. The second test still has the first one's service in
 * the map, which adds no ports to the report.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { expect, test } from 'vitest';
import {
  killPid,
  listServices,
  registerService,
  reportPorts,
  restartService,
  startService,
} from './servicesRegistry';

/**
 * Port 0 lets the system pick a free port; the printed number tells the test which one, and that
 * the server is already listening.
 */
const LISTEN =
  "require('net').createServer().listen(0, '127.0.0.1', function () { console.log(this.address().port) })";

test('a service is listed with its state, started and restarted', async () => {
  const calls: string[] = [];
  const descriptor = {
    id: 'tides',
    label: ['Tides', 'Marées'],
    kind: 'host',
    ports: [],
    description: ['', ''],
    autoStart: true,
  } as const;
  const state = { status: 'running', message: 'well', endpoint: null, actualPort: null } as const;
  registerService(
    { ...descriptor, ports: [] },
    { start: () => void calls.push('start'), stop: () => void calls.push('stop'), getState: () => state },
  );
  expect(listServices()).toEqual([{ ...descriptor, ...state }]);
  expect(await restartService('tides')).toEqual({ ok: true, message: ['Started', 'Démarré'] });
  expect(calls).toEqual(['stop', 'start']);
  // An id that was never registered gets the same answer as a service without a start handler.
  expect(await startService('moon')).toEqual({
    ok: false,
    message: ['No start handler', 'Ce service ne se démarre pas'],
  });
});

test('only processes that listen on a service’s port can be killed', async () => {
  const stray = spawn(process.execPath, ['-e', LISTEN], { stdio: ['ignore', 'pipe', 'ignore'] });
  const [line] = await once(stray.stdout, 'data');
  const port = Number(line);
  const pid = stray.pid ?? 0;
  // Refused although the process listens, because no registered service has its port yet.
  expect(await killPid(pid)).toMatchObject({ ok: false });
  registerService(
    { id: 'llm', label: ['', ''], kind: 'binary', ports: [port], description: ['', ''], autoStart: true },
    { getState: () => ({ status: 'stopped', message: '', endpoint: null, actualPort: null }) },
  );
  const [report] = await reportPorts();
  expect(report).toMatchObject({ port, inUse: true });
  if (report?.holders.length) {
    // Skipped where the system has no program that lists the processes on a port.
    const exited = once(stray, 'exit');
    // The wait for `exit` was set up before this call, so a quick exit can't be missed.
    expect(await killPid(pid, 'SIGKILL')).toMatchObject({ ok: true });
    await exited;
  } else stray.kill();
  expect(await killPid(1)).toMatchObject({ ok: false, message: { 0: 'Refusing to kill PID 1' } });
  expect((await killPid(process.pid)).message[0]).toContain('main process');
});
