/*
 * Opens a day's netCDF-4 file with the HDF5 library, takes its four arrays into memory and checks
 * that they fit together before it hands them on as a `HeatwaveGrid`.
 */
import h5wasm, { Dataset, type File } from 'h5wasm/node';
import { Fault } from '../../../common/fault';
import type { HeatwaveGrid } from './heatwaves';

function numbersOf(file: File, name: string): ArrayLike<number> {
  const dataset = file.get(name);
  const values = dataset instanceof Dataset ? dataset.value : null;
  if (!ArrayBuffer.isView(values))
    throw new Fault([`The heatwave file has no ${name}`, `Le fichier des canicules n’a pas ${name}`]);
  return values as unknown as ArrayLike<number>;
}

/** Reads a day's file of NOAA Coral Reef Watch, in the format netCDF-4. Blocks its thread for some 400 ms. */
export async function readHeatwaveGrid(path: string): Promise<HeatwaveGrid> {
  await h5wasm.ready;
  const file = new h5wasm.File(path, 'r');
  try {
    const grid = {
      lats: numbersOf(file, 'lat'),
      lngs: numbersOf(file, 'lon'),
      categories: numbersOf(file, 'heatwave_category'),
      mask: numbersOf(file, 'mask'),
    };
    const size = grid.lats.length * grid.lngs.length;
    // Both data arrays need one value for each pair of latitude and longitude, because
    // `halfDegreeCells` looks them up at `y * columns.length + x`. With 360 latitudes and 720
    // longitudes, that is 259,200 values.
    if (size === 0 || grid.categories.length !== size || grid.mask.length !== size)
      throw new Fault(['The heatwave file is incomplete', 'Le fichier des canicules est incomplet']);
    return grid;
  } finally {
    file.close();
  }
}
