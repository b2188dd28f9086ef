import type { CameraFault } from '../../../common/shipDetection';
import { endWithHost, startProgram } from '../../childProgram';

/** What goes over the wire to a camera; no files of this computer. */
const PROTOCOLS = 'pipe,http,https,tls,tcp,udp,rtp,srtp,rtsp,crypto';
const WIDTH = 1280;
/** Some eight a second. A filter that evens them out would hold back each one until the next has come. */
const ENOUGH = "select='isnan(prev_selected_t)+gte(t-prev_selected_t,0.12)'";
/** A colour profile comes with some pictures only, so that the same ones wouldn't look the same. */
const BARE = 'sidedata=mode=delete';
const END_OF_PICTURE = Buffer.from([0xff, 0xd9]);
/** Stall timeout: a camera that hasn't sent a picture for so long is reconnected. The first picture takes longest. */
const SILENCE_MS = 10_000;
const START_MS = 20_000;
/** Pictures over UDP get torn, and often don't pass at all. The default search for what comes takes five seconds. */
const OPTIONS = 'option rtsp_transport tcp\noption analyzeduration 1000000\n';
/** Before version 5. */
const KNOWS_NO_OPTIONS = /unknown keyword 'option'/i;

/**
 * Reads a camera's pictures, as JPEG, until it ends or the signal is aborted. Resolves with what was wrong. The address
 * with its password goes in by standard input, because everybody here can read the list of processes.
 */
export async function readCamera(
  address: string,
  onPicture: (picture: Buffer) => void,
  signal: AbortSignal,
  options = OPTIONS,
): Promise<CameraFault> {
  const program = startProgram(
    'ffmpeg',
    [
      '-hide_banner',
      '-loglevel',
      'error',
      '-fflags',
      'nobuffer',
      // Not every camera tells the time of its pictures, and threads that share them out hold some back.
      '-use_wallclock_as_timestamps',
      '1',
      '-thread_type',
      'slice',
      '-f',
      'concat',
      '-safe',
      '0',
      '-protocol_whitelist',
      PROTOCOLS,
      '-i',
      'pipe:0',
      '-an',
      '-vf',
      `${ENOUGH},${BARE},scale='min(${WIDTH},iw)':-2`,
      '-vsync',
      'passthrough',
      '-threads',
      '1',
      '-q:v',
      '4',
      '-flush_packets',
      '1',
      '-f',
      'mjpeg',
      'pipe:1',
    ],
    { stdio: ['pipe', 'pipe', 'pipe'] },
  );
  endWithHost(program);
  const { stdin, stdout, stderr } = program.process;
  let complaint = ''; // holds the address, so it must not get into a log
  let rest = Buffer.alloc(0);
  const stop = () => void program.stop(1000);
  let silence = setTimeout(stop, START_MS);
  signal.addEventListener('abort', stop, { once: true });
  stderr?.on('data', (text) => {
    complaint = (complaint + text).slice(-4000);
  });
  stdout?.on('data', (part: Buffer) => {
    rest = Buffer.concat([rest, part]);
    for (let end = rest.indexOf(END_OF_PICTURE); end >= 0; end = rest.indexOf(END_OF_PICTURE)) {
      if (!signal.aborted) onPicture(rest.subarray(0, end + 2));
      rest = rest.subarray(end + 2);
      clearTimeout(silence);
      silence = setTimeout(stop, SILENCE_MS);
    }
  });
  stdin?.on('error', () => {}); // it has ended before it read the address
  stdin?.end(`ffconcat version 1.0\nfile '${address}'\n${options}`);
  const { error } = await program.exited;
  clearTimeout(silence);
  signal.removeEventListener('abort', stop);
  if (error) return 'ffmpegMissing';
  if (options && KNOWS_NO_OPTIONS.test(complaint)) return readCamera(address, onPicture, signal, '');
  return faultIn(complaint);
}

function faultIn(complaint: string): CameraFault {
  if (/\b40[13]\b|unauthori[sz]ed|forbidden/i.test(complaint)) return 'passwordWrong';
  if (/refused|unreachable|no route|timed out|resolve|not known/i.test(complaint)) return 'unreachable';
  return complaint ? 'noStream' : 'unreachable'; // nothing at all came
}
