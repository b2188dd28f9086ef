/*
 * Pins down which link texts become a full URL and which give null.
 */
import { expect, test } from 'vitest';
import { webAddress } from './markup';

test.each([
  ['www.port.example', 'https://www.port.example/'],
  [' port.example/fr?a=1&b=2 ', 'https://port.example/fr?a=1&b=2'],
  ['http://port.example', 'http://port.example/'],
  ['port.example:8080/berths', 'https://port.example:8080/berths'],
  ['javascript:alert(1)', null],
  ['mailto:office@port.example', null],
  ['none', null],
])('the link "%s" leads to %s', (text, address) => expect(webAddress(text)).toBe(address));
