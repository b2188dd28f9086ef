/*
 * Runs the three port functions on the same two services and three reports, which shows how their
 * answers differ.
 */
import { expect, test } from 'vitest';
import type { ListedService } from '../../../common/servicesRegistry';
import { blockedPorts, otherListeners, portConflicts } from './ports';

/**
 * The functions under test read only the id and the ports; the other fields satisfy the type.
 */
const service = (id: string, ports: number[]): ListedService => ({
  id,
  label: [id, id],
  kind: 'host',
  description: ['', ''],
  autoStart: true,
  ports,
  status: 'stopped',
  message: '',
  endpoint: null,
  actualPort: null,
});
const holders = [{ pid: 77, command: 'python3' }];

test('a port is in conflict when two services claim it, and blocked when something else holds it', () => {
  const tide = service('tide', [8049]);
  const climate = service('climate', [8049, 8051]);
  const heldByOther = { port: 8049, inUse: true, holders };
  // Held by `climate` itself, so it neither blocks that service nor counts as another listener,
  // although it is in use.
  const heldByClimate = { port: 8051, inUse: true, holders, ourService: 'climate' };
  const free = { port: 8052, inUse: false, holders: [] };
  expect(portConflicts([tide, climate])).toEqual([{ port: 8049, ids: ['tide', 'climate'] }]);
  expect(blockedPorts(climate, [heldByOther, heldByClimate, free])).toEqual([heldByOther]);
  expect(otherListeners([heldByOther, heldByClimate, free])).toEqual([heldByOther]);
});
