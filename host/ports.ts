import { execFile } from 'node:child_process';
import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { type AddressInfo, createServer } from 'node:net';
import { userInfo } from 'node:os';
import { promisify } from 'node:util';
import type { PortHolder } from '../common/servicesRegistry';
import { inSystemLanguage } from './inSystemLanguage.mjs';

const run = async (program: string, args: string[]) => (await promisify(execFile)(program, args)).stdout;
const lines = (text: string) => text.split(/\r?\n/).filter((line) => line.trim());

/** Whether listening failed because the port is in use. Windows reports ports that it reserves for virtual machines as EACCES. */
export const isPortTaken = (error: unknown) =>
  ['EADDRINUSE', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '');

/** Whether the port is in use. */
export function probePort(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', (error) => resolve(isPortTaken(error)));
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(false)));
  });
}

/** Advice for Windows, which reserves random ports. */
export const howToFreePort = (
  port: number,
) => `If no other program uses it, Windows has reserved it for Hyper-V, WSL or Docker.
Type this in a console that was started as administrator, and start Brivanta again:
  net stop winnat
  netsh int ipv4 add excludedportrange protocol=tcp startport=${port} numberofports=1
  net start winnat`;

/** Says in the system's language who uses the port that Brivanta needs, and what helps. */
export async function whoHoldsPort(port: number): Promise<string> {
  const owner = await ownerOfPort(port);
  if (owner && owner !== userInfo().username)
    return inSystemLanguage(
      `The user "${owner}" of this computer is using it, probably with Brivanta. Close it there, and start Brivanta here again.`,
      `L’utilisateur « ${owner} » de cet ordinateur l’occupe, sans doute avec Brivanta. Fermez-le de son côté, puis relancez Brivanta ici.`,
    );
  const [holder] = await inspectPort(port);
  return holder
    ? inSystemLanguage(
        `The program "${holder.command}" is using it. Close that, and start Brivanta again.`,
        `Le programme « ${holder.command} » l’occupe. Fermez-le, puis relancez Brivanta.`,
      )
    : inSystemLanguage(
        'If another user of this computer has Brivanta open, close it there, and start Brivanta here again.',
        'Si un autre utilisateur de cet ordinateur a ouvert Brivanta, fermez-le de son côté, puis relancez Brivanta ici.',
      );
}

/** The name of the user whose program listens on a port; null if unknown. Unlike `lsof`, Linux tells it about all users. */
async function ownerOfPort(port: number): Promise<string | null> {
  const [, ...sockets] = lines(await readFile('/proc/net/tcp', 'utf8').catch(() => ''));
  const address = `:${port.toString(16).toUpperCase().padStart(4, '0')}`;
  const LISTENING = '0A';
  const socket = sockets
    .map((line) => line.trim().split(/\s+/))
    .find(([, local, , state]) => local?.endsWith(address) && state === LISTENING);
  const users = lines(await readFile('/etc/passwd', 'utf8').catch(() => '')).map((line) => line.split(':'));
  return (socket && users.find(([, , id]) => id === socket[7])?.[0]) ?? null;
}

/** Finds a free port, for programs that can't choose one themselves. */
export async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  await once(server, 'close');
  return port;
}

/** The usual port, or any free one when that is 0 or in use. */
export async function openPort(usual: number): Promise<number> {
  return usual && !(await probePort(usual)) ? usual : freePort();
}

/** The processes that listen on a port. Empty if they can't be determined. */
export async function inspectPort(port: number): Promise<PortHolder[]> {
  try {
    return await (process.platform === 'win32' ? holdersOnWindows(port) : holdersByLsof(port));
  } catch {
    return [];
  }
}

async function holdersByLsof(port: number): Promise<PortHolder[]> {
  const [, ...rows] = lines(await run('lsof', ['-nP', `-iTCP:${port}`, '-sTCP:LISTEN']));
  return rows.flatMap((row) => {
    const [command = '', pid, user] = row.trim().split(/\s+/);
    return Number.isInteger(Number(pid)) ? [{ pid: Number(pid), command, user }] : [];
  });
}

async function holdersOnWindows(port: number): Promise<PortHolder[]> {
  const listeners = lines(await run('netstat', ['-ano', '-p', 'TCP'])).flatMap((line) => {
    const [, local, pid] = /:(\d+)\s+\S+\s+LISTENING\s+(\d+)/.exec(line) ?? [];
    return Number(local) === port ? [Number(pid)] : [];
  });
  return Promise.all(
    [...new Set(listeners)].map(async (pid) => ({ pid, command: await windowsCommand(pid) })),
  );
}

async function windowsCommand(pid: number): Promise<string> {
  try {
    const [, row = ''] = lines(await run('tasklist', ['/FI', `PID eq ${pid}`, '/FO', 'CSV']));
    return (row.split(',')[0] ?? '').replaceAll('"', '');
  } catch {
    return 'unknown';
  }
}
