import { expect, test } from 'vitest';
import { withoutSecrets } from './cameraConfig';

// The login is stored apart from the address. `{password}` replaces a password in the path or query.
test.each([
  ['192.168.1.64', '192.168.1.64', 'me', 'mine'],
  ['rtsp://10.0.0.5/live', 'rtsp://10.0.0.5/live', 'me', 'mine'],
  [' rtsp://admin:p%40ss:1@10.0.0.5:554/live?x=1 ', 'rtsp://10.0.0.5:554/live?x=1', 'admin', 'p@ss:1'],
  ['rtsp://admin:a@b@10.0.0.5/live', 'rtsp://10.0.0.5/live', 'admin', 'a@b'],
  ['rtsp://10.0.0.5/user=a&password=se%20cret&channel=1', 'rtsp://10.0.0.5/user=a&password={password}&channel=1', 'me', 'se cret'], // biome-ignore format: a row
  ['rtsp://10.0.0.5/user=a_password=se_cret_channel=1_stream=0.sdp', 'rtsp://10.0.0.5/user=a_password={password}_channel=1_stream=0.sdp', 'me', 'se_cret'], // biome-ignore format: a row
  ['http://10.0.0.5/live.cgi?loginuse=a&loginpas=x', 'http://10.0.0.5/live.cgi?loginuse=a&loginpas={password}', 'me', 'x'], // biome-ignore format: a row
  ['http://10.0.0.5/video?psw=x&n=1', 'http://10.0.0.5/video?psw={password}&n=1', 'me', 'x'],
  ['http://10.0.0.5/video?userpwd=x', 'http://10.0.0.5/video?userpwd={password}', 'me', 'x'],
  ['http://10.0.0.5/video?pwd={password}', 'http://10.0.0.5/video?pwd={password}', 'me', 'mine'],
])('the address %s is stored as %s', (host, storedHost, username, password) =>
  expect(withoutSecrets({ host, username: 'me', password: 'mine' })).toEqual({
    host: storedHost,
    username,
    password,
  }),
);
