import { expect, test } from 'vitest';
import services from '../config/services.json';
import { requestClass } from './requestClass';

const scope = 'https://boat.test/brivanta/';

// The class decides how the service worker caches a response; "other" isn't cached.
test.each([
  ['https://c.basemaps.cartocdn.com/dark_all/6/31/22@2x.png?key=abc', 'tile'],
  ['https://tile.openstreetmap.org/6/31/22.png', 'tile'],
  ['https://nominatim.openstreetmap.org/search?q=brest', 'other'],
  ['https://boat.test/brivanta/assets/index-Cb13W9Cp.js', 'code'],
  ['https://boat.test/brivanta/timezones/timezones.json', 'file'],
  ['https://boat.test/brivanta/charts/12.mbtiles', 'other'],
  ['https://elsewhere.test/harbour.jpg', 'other'],
  ['https://boat.test/tiles/seamarkTiles/9/256/178', 'tile'],
  ['https://boat.test/api/ngaWarnings/broadcast.json', 'other'],
  ['https://services.data.shom.fr/secret/wms/r?request=GetMap', 'other'], // has the sailor's own key in its path
  ['http://127.0.0.1:8081/v1/models', 'other'],
])('%s is of class %s', (address, expected) => {
  expect(requestClass(address, false, scope, services)).toBe(expected);
});
