import type { CameraFault } from '../../../common/shipDetection';
import { endWithHost, startProgram } from '../../childProgram';

/** The protocols that ffmpeg may use. Local files are excluded. */
const PROTOCOLS = 'pipe,http,https,tls,tcp,udp,rtp,srtp,rtsp,crypto';
const WIDTH = 1280;
/** Filter: at most eight images a second. The usual filter for a steady rate would delay each image until the next one. */
const LIMIT_RATE = "select='isnan(prev_selected_t)+gte(t-prev_selected_t,0.12)'";
/** Filter: removes metadata, such as colour profiles that only some images have. `CameraFeed` compares the images. */
const REMOVE_METADATA = 'sidedata=mode=delete';
const END_OF_IMAGE = Buffer.from([0xff, 0xd9]);
/** A camera that sends no image for this long is reconnected. The first image takes longer. */
const STALL_MS = 10_000;
const FIRST_IMAGE_MS = 20_000;
/** RTSP over TCP, because UDP loses parts of images and is often blocked, and a shorter analysis than the default of 5 s. */
const OPTIONS = 'option rtsp_transport tcp\noption analyzeduration 1000000\n';
/** The error of ffmpeg before version 5, which doesn't support `option` lines in the list of its inputs. */
const OPTIONS_UNSUPPORTED = /unknown keyword 'option'/i;

/**
 * Reads a camera's images as JPEG, with ffmpeg, until the stream ends or the signal is aborted. Resolves with the reason of the
 * end. The address with its password is passed by standard input, because all users can see the arguments of processes.
 */
export async function readCamera(
  address: string,
  onImage: (image: Buffer) => void,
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
      // Not all cameras send timestamps.
      '-use_wallclock_as_timestamps',
      '1',
      // With ffmpeg's default, each thread delays the output by an image.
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
      `${LIMIT_RATE},${REMOVE_METADATA},scale='min(${WIDTH},iw)':-2`,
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
  let errorOutput = ''; // contains the address with the password, so it must not be logged
  let incomplete = Buffer.alloc(0);
  const stop = () => void program.stop(1000);
  let stallTimer = setTimeout(stop, FIRST_IMAGE_MS);
  signal.addEventListener('abort', stop, { once: true });
  stderr?.on('data', (text) => {
    errorOutput = (errorOutput + text).slice(-4000);
  });
  stdout?.on('data', (part: Buffer) => {
    incomplete = Buffer.concat([incomplete, part]);
    const endOfImage = () => incomplete.indexOf(END_OF_IMAGE);
    for (let end = endOfImage(); end >= 0; end = endOfImage()) {
      if (!signal.aborted) onImage(incomplete.subarray(0, end + 2));
      incomplete = incomplete.subarray(end + 2);
      clearTimeout(stallTimer);
      stallTimer = setTimeout(stop, STALL_MS);
    }
  });
  stdin?.on('error', () => {}); // ffmpeg has ended before it read the address
  stdin?.end(`ffconcat version 1.0\nfile '${address}'\n${options}`);
  const { error } = await program.exited;
  clearTimeout(stallTimer);
  signal.removeEventListener('abort', stop);
  if (error) return 'ffmpegMissing';
  if (options && OPTIONS_UNSUPPORTED.test(errorOutput)) return readCamera(address, onImage, signal, '');
  return faultIn(errorOutput);
}

function faultIn(errorOutput: string): CameraFault {
  if (/\b40[13]\b|unauthori[sz]ed|forbidden/i.test(errorOutput)) return 'passwordWrong';
  if (/refused|unreachable|no route|timed out|resolve|not known/i.test(errorOutput)) return 'unreachable';
  return errorOutput ? 'noStream' : 'unreachable'; // without any output the connection has stalled
}
