/*
 * Runs the radio's and the receiver's code together on simulated serial ports, and checks which
 * device the distress sentences reach and which problems the sailor is shown. The simulation
 * stands for the browser and the cables, so it outlives the program: `kill` and then `start` with
 * the same `serial` is a restart that finds the old permissions. Every test begins with both ports
 * permitted, the receiver connected and the radio's port closed again. Timers are simulated too,
 * so a test advances them before it looks at the outcome.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { startEachTestAt, startProgram } from '../../safety/programForTests';

// VHF radio and NAVTEX receiver on ports that look the same: distress calls must reach the radio, never the receiver.

const ADAPTER = { usbVendorId: 1027, usbProductId: 24577 };
/** A distress call without a ship's name has two sentences, and is written three times. */
const CALL_SENTENCES = 6;

/**
 * Simulates the Web Serial interface, with a radio and a receiver on adapters of the same model. Permissions persist
 * after a crash of the program.
 */
function simulateSerialPorts() {
  // Kept by device and not by port object, so sentences from before and after a restart add up.
  const written: Record<string, string[]> = { radio: [], receiver: [] };
  const listeners = { connect: new Set<() => void>() };
  // Holds names, because a permission belongs to the device and outlives its port objects, which
  // `plugIn` and `kill` replace.
  const granted = new Set<string>();
  const plugged = new Map<string, ReturnType<typeof portOf>>();
  let chosen = 'radio';
  const portOf = (name: string) => {
    let isOpen = false;
    let end: () => void = () => {};
    const disconnectListeners = new Set<() => void>();
    const port = {
      name,
      readable: null as ReadableStream<Uint8Array> | null,
      writable: null as WritableStream<Uint8Array> | null,
      async open() {
        if (isOpen) throw new Error('The port is already open');
        isOpen = true;
        port.readable = new ReadableStream({
          start(stream) {
            // Makes a pending read fail, which is how the receiver's reading loop learns of the
            // loss.
            end = () => stream.error(new Error('The device has been lost'));
          },
        });
        port.writable = new WritableStream({
          write: (bytes) => void written[name]?.push(new TextDecoder().decode(bytes)),
        });
      },
      async close() {
        isOpen = false;
      },
      // Both devices give the same answer, so the program can't tell them apart by asking the
      // ports.
      getInfo: () => ADAPTER,
      // Only the port object that is plugged in now can revoke the permission. One from before an
      // unplugging or a crash leaves it as it is.
      forget: async () => void (plugged.get(name) === port && granted.delete(name)),
      addEventListener: (_: string, listener: () => void) => void disconnectListeners.add(listener),
      pullOut() {
        // With `readable` null, the receiver's loop ends after its pause. Otherwise it would take
        // a reader from the failed stream again.
        port.readable = null;
        end();
        for (const listener of disconnectListeners) listener();
      },
    };
    return port;
  };
  const plugIn = (name: string) => {
    // The port is listed before the listeners run, since they may call `getPorts` at once. It is a
    // new object even for a device that was plugged in before, so comparing objects doesn't
    // identify it.
    plugged.set(name, portOf(name));
    for (const listener of listeners.connect) listener();
  };
  const serial = {
    getPorts: async () => [...plugged.values()].filter(({ name }) => granted.has(name)),
    async requestPort() {
      // Choosing a device that isn't plugged in stands for closing the list without a choice.
      // `connectNavtexReceiver` shows no problem for an error of this name.
      if (!plugged.has(chosen)) throw new DOMException('No port selected by the user.', 'NotFoundError');
      granted.add(chosen);
      return plugged.get(chosen);
    },
    addEventListener: (_: string, listener: () => void) => void listeners.connect.add(listener),
    removeEventListener: (_: string, listener: () => void) => void listeners.connect.delete(listener),
  };
  plugIn('radio');
  plugIn('receiver');
  return {
    written,
    plugIn,
    pullOut(name: string) {
      const port = plugged.get(name);
      plugged.delete(name);
      port?.pullOut();
    },
    choose: (name: string) => {
      chosen = name;
    },
    /** Ends the page as a crash does: its port objects are lost, but the browser keeps its permissions. */
    kill() {
      // The ended program must not react to devices that are plugged in later. The new port
      // objects are closed, so the next program can open them.
      listeners.connect.clear();
      for (const name of [...plugged.keys()]) plugged.set(name, portOf(name));
    },
    serial,
  };
}

const storage = startEachTestAt('2026-06-13T09:07:05.400Z');
beforeEach(() => {
  storage().set('brivanta-vhf-dsc', JSON.stringify({ mmsi: '227123450', vesselName: '' }));
});

async function start(serial: object) {
  // Stubbed before the imports, so that code which reads `navigator` while it loads finds these
  // ports.
  vi.stubGlobal('navigator', { serial });
  const program = await startProgram();
  const dsc = await import('../../safety/distress/useVhfDsc');
  const receiver = await import('./receiver');
  dsc.openVhfDsc();
  receiver.openNavtexReceiver();
  // Gives the reconnection at the start, which `openNavtexReceiver` doesn't wait for, time to
  // finish.
  await vi.advanceTimersByTimeAsync(1000);
  program.boatGoes(5, 43, 7);
  return {
    ...program,
    ...dsc,
    ...receiver,
    async callForHelp() {
      program.boatGoes(5, 43, 7);
      dsc.startHold('fire');
      await vi.advanceTimersByTimeAsync(6000);
    },
  };
}

/** Starts the program, in which the sailor has chosen the radio's port and then connected the receiver. */
async function withReceiver() {
  const { serial, choose, ...controls } = simulateSerialPorts();
  const program = await start(serial);
  choose('radio');
  await program.openPort();
  // Closed again, so that a later distress call has to find and open the radio's port by itself.
  await program.closePort();
  choose('receiver');
  await program.connectNavtexReceiver();
  expect(program.useReceiver.getState().phase).toBe('on');
  return { ...controls, choose, serial, program };
}

test('with the receiver on an adapter of the same model, the distress call goes to the radio', async () => {
  const { written, program } = await withReceiver();
  await program.callForHelp();
  expect([written.radio?.length, written.receiver]).toEqual([CALL_SENTENCES, []]);
});

test('an unplugged receiver is reported, reconnects when it is plugged in, and never gets the distress call', async () => {
  const { written, program, pullOut, plugIn } = await withReceiver();
  pullOut('receiver');
  // Longer than the pause of 100 ms after which the receiver's loop sees that `readable` is null.
  await vi.advanceTimersByTimeAsync(1000);
  expect([program.useReceiver.getState().phase, program.problems()]).toEqual(['off', ['navtex-receiver']]);
  plugIn('receiver');
  await vi.advanceTimersByTimeAsync(1000);
  expect([program.useReceiver.getState().phase, program.problems()]).toEqual(['on', []]);
  await program.callForHelp();
  expect([written.radio?.length, written.receiver]).toEqual([CALL_SENTENCES, []]);
});

test('after radio and receiver were unplugged, the sailor is asked for the radio’s port when one of them is plugged in', async () => {
  const { written, program, pullOut, plugIn } = await withReceiver();
  pullOut('receiver');
  pullOut('radio');
  await vi.advanceTimersByTimeAsync(1000);
  // The returning port could be either device, as both are permitted and look the same. The call
  // is then written nowhere rather than to the receiver.
  plugIn('receiver');
  await vi.advanceTimersByTimeAsync(1000);
  expect(program.problems()).toContain('radio-port');
  await program.callForHelp();
  expect(written).toEqual({ radio: [], receiver: [] });
});

test.each([false, true])(
  'after a crash the sailor is asked for both ports until both are chosen (radio unplugged: %s)',
  async (isUnplugged) => {
    const { written, pullOut, kill, choose, serial } = await withReceiver();
    // With the radio gone, the receiver is the only port in the list, and must still not pass for
    // the radio.
    if (isUnplugged) pullOut('radio');
    kill();
    const again = await start(serial);
    expect(again.problems().toSorted()).toEqual(['navtex-receiver', 'radio-port']);
    await again.callForHelp();
    expect(written).toEqual({ radio: [], receiver: [] });
    if (isUnplugged) return;
    choose('radio');
    await again.chooseAnotherPort();
    await again.callForHelp();
    expect([written.radio?.length, written.receiver]).toEqual([CALL_SENTENCES, []]);
    expect(again.problems()).toEqual(['navtex-receiver']);
    choose('receiver');
    await again.connectNavtexReceiver();
    expect(again.problems()).toEqual([]);
  },
);

test('an unplugged receiver stays stored when the list of ports is closed without a choice', async () => {
  const { written, program, pullOut, plugIn, kill, serial } = await withReceiver();
  pullOut('receiver');
  await vi.advanceTimersByTimeAsync(1000);
  // The receiver is still the chosen device but is unplugged, so `requestPort` throws as for a
  // closed list.
  await program.connectNavtexReceiver();
  kill();
  pullOut('radio');
  expect((await start(serial)).problems()).toEqual([]);
  kill();
  plugIn('receiver');
  // Now the receiver is the only permitted port that is plugged in. The program must still know it
  // as the receiver, or the call would go there.
  const again = await start(serial);
  await again.callForHelp();
  expect(written).toEqual({ radio: [], receiver: [] });
});

test('after the receiver was disconnected, the next start doesn’t ask for the radio’s port', async () => {
  const { program, kill, serial, written } = await withReceiver();
  await program.disconnectNavtexReceiver();
  kill();
  const again = await start(serial);
  expect(again.problems()).toEqual([]);
  await again.callForHelp();
  expect([written.radio?.length, written.receiver]).toEqual([CALL_SENTENCES, []]);
});

test('a second window doesn’t revoke the first one’s ports', async () => {
  const { program, serial, written } = await withReceiver();
  const locks = { request: async (_: string, __: object, then: (lock: null) => unknown) => then(null) };
  const { revokeAmbiguous } = await (async () => {
    // Loads a second copy of the module with a state of its own, as another window has, but on the
    // same ports and permissions. The lock of null tells it that the lock is held elsewhere.
    vi.resetModules();
    vi.stubGlobal('navigator', { serial, locks });
    return import('../../safety/distress/serialPorts');
  })();
  expect(await revokeAmbiguous(ADAPTER)).toBe(false);
  await program.callForHelp();
  expect([written.radio?.length, written.receiver]).toEqual([CALL_SENTENCES, []]);
});
