/*
 * Collects the land data slice by slice, adopts it when told that it is complete, and then answers
 * requests for ways.
 */
import { adoptLand, type LandData } from '../../../common/land/landTest';
import { receiveSlice, type Slice } from '../../core/arraysInSlices';
import { serveCalls } from '../../core/workerCalls';
import { answerRequest, type WaysRequest } from './waysRequests';

/** A request to the worker. First it gets the land data, in slices. */
export type WaysWorkerRequest = { slice: Slice } | 'land is complete' | WaysRequest;

const land: Parameters<typeof receiveSlice>[0] = {};
let completeLand = () => {};
const landIsComplete = new Promise<void>((resolve) => {
  completeLand = resolve;
});

serveCalls(async (request: WaysWorkerRequest) => {
  if (request === 'land is complete') {
    adoptLand(land as unknown as LandData);
    return completeLand();
  }
  if ('slice' in request) return receiveSlice(land, request.slice);
  // Requests that come before the land wait here, since `answerRequest` needs it loaded. Slices
  // return earlier, or the wait would never end.
  await landIsComplete;
  return answerRequest(request);
});
