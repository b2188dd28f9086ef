/*
 * Posts one answer per tile, which is what `inThreads` counts on.
 */
import { parentPort, workerData } from 'node:worker_threads';
import type { Box } from '../../common/sphere';
import { landIn } from './movedLand';

parentPort?.on('message', (tile: Box) => parentPort?.postMessage(landIn(workerData, tile)));
