/*
 * Checks which addresses count as public web sites, mostly by near misses.
 */
import { expect, test } from 'vitest';
import { isPublicAddress } from './isPublicAddress';

test.each([
  ['https://photos.example.org/brest.jpg', true],
  ['https://1.example.org:8443/', true],
  ['http://photos.example.org/brest.jpg', false],
  ['https://192.168.1.20/relay/1?turn=on', false],
  ['https://0xc0a80114/relay/1', false], // the same address
  ['https://[fe80::1]/relay/1', false],
  ['https://signalk.local./', false],
  ['https://brivanta.localhost/relay-file', false],
  ['https://router/', false],
  ['https://relay.lan/1?turn=on', false],
  ['https://relay.HOME.arpa/1?turn=on', false],
  ['https://relay.internal./1?turn=on', false],
  ['/relay-file?address=http://router/', false],
])('%s is a public web site: %s', (address, isPublic) => expect(isPublicAddress(address)).toBe(isPublic));
