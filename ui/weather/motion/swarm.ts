import { CELL_PX, type MotionField } from './motionField';

/** The particles of an animation. Positions are in pixels from the field's corner. */
export interface Swarm {
  count: number;
  x: Float32Array;
  y: Float32Array;
  /** Age of each particle, and the age at which it ends, in 1/60 s. */
  ages: Float32Array;
  lives: Float32Array;
  /** Index of each particle's cell; -1 for one that has left the field, or the area with movement. */
  cells: Int32Array;
}

interface Lifetime {
  min: number;
  max: number;
}

/** Starts a particle anew at a random place with movement. */
function restartParticle(swarm: Swarm, i: number, { live, columns }: MotionField, { min, max }: Lifetime) {
  const cell = live[Math.floor(Math.random() * live.length)] ?? -1;
  swarm.cells[i] = cell;
  swarm.x[i] = ((cell % columns) + Math.random()) * CELL_PX;
  swarm.y[i] = (Math.floor(cell / columns) + Math.random()) * CELL_PX;
  swarm.lives[i] = min + Math.random() * (max - min);
  swarm.ages[i] = 0;
}

/** Creates particles of random age, so that they don't all end at the same time. */
export function createSwarm(count: number, field: MotionField, lifetime: Lifetime): Swarm {
  const numbers = () => new Float32Array(count);
  const swarm = {
    count,
    x: numbers(),
    y: numbers(),
    ages: numbers(),
    lives: numbers(),
    cells: new Int32Array(count),
  };
  for (let i = 0; i < count; i++) {
    restartParticle(swarm, i, field, lifetime);
    swarm.ages[i] = Math.random() * (swarm.lives[i] as number);
  }
  return swarm;
}

/** Moves all particles. Those that are too old or leave the area with movement start anew at a random place. */
export function moveSwarm(swarm: Swarm, field: MotionField, lifetime: Lifetime, steps: number) {
  const { count, x, y, ages, lives, cells } = swarm;
  const { columns, rows, right, down, amounts } = field;
  for (let i = 0; i < count; i++) {
    const from = cells[i] as number;
    const toX = (x[i] as number) + (right[from] as number) * steps;
    const toY = (y[i] as number) + (down[from] as number) * steps;
    const column = Math.floor(toX / CELL_PX);
    const row = Math.floor(toY / CELL_PX);
    const cell = row * columns + column;
    ages[i] = (ages[i] as number) + steps;
    const isInside = column >= 0 && row >= 0 && column < columns && row < rows;
    if (from < 0 || !isInside || amounts[cell] === 0 || (ages[i] as number) > (lives[i] as number)) {
      restartParticle(swarm, i, field, lifetime);
      continue;
    }
    x[i] = toX;
    y[i] = toY;
    cells[i] = cell;
  }
}

/** Moves the particles with a panned chart. Those that leave the area with movement start anew with the next frame. */
export function shiftSwarm(swarm: Swarm, field: MotionField, byX: number, byY: number) {
  for (let i = 0; i < swarm.count; i++) {
    const x = (swarm.x[i] as number) + byX;
    const y = (swarm.y[i] as number) + byY;
    const column = Math.floor(x / CELL_PX);
    const row = Math.floor(y / CELL_PX);
    const isInside = column >= 0 && row >= 0 && column < field.columns && row < field.rows;
    const cell = row * field.columns + column;
    swarm.x[i] = x;
    swarm.y[i] = y;
    swarm.cells[i] = isInside && field.amounts[cell] !== 0 ? cell : -1;
  }
}
