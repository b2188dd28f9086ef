/*
 * Starts three local servers one after another, saves the addresses of the simulated web services
 * to a JSON file and prints how to use them. The file can be written only after the first server
 * listens, because the addresses contain its actual port. The open servers then keep the process
 * running.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { sailingFrom, startBoatStream } from '../boatStream';
import { startPypilot } from './pypilot';
import { startStandins } from './server';

// `npm run standins`: starts the stand-ins for manual tests and for work without a network.

const BISCAY = { lat: 45, lng: -5 };

const port = Number(process.argv[2] ?? 8090);
const { address, services } = await startStandins(port);
/**
 * Port 0 must stay 0 here, so that this server also gets any free port: `0 && 1` is 0. With 8090
 * the three servers take 8090, 8091 and 8092.
 */
const pypilot = await startPypilot(port && port + 1);
const boat = await startBoatStream((seconds) => sailingFrom(BISCAY, seconds), { port: port && port + 2 });
const file = resolve('.cache/standins.json');
mkdirSync(resolve('.cache'), { recursive: true });
writeFileSync(file, `${JSON.stringify(services, null, 2)}\n`);

console.log(`The stand-ins for the outside services answer at ${address}

Start Brivanta with them:  BRIVANTA_SERVICES=${file} npm start
Simulate a fault:          curl ${address}/control -d '{"openMeteo": {"status": 503}}'
                           {"all": {"delayMs": 4000}}   {"openMeteo": {"limit": "Minutely", "times": 1}}
                           {"openMeteoMarine": {"gaps": 0.2}}   {"nominatim": {"cut": true}}   {"openMeteo": null}
End all faults:            curl -X DELETE ${address}/control

A pypilot autopilot answers at 127.0.0.1:${pypilot.port}
A boat under way answers as a Signal K server at http://127.0.0.1:${boat.port}`);
