"""Writes a global wind field of 0.25 degree in two packings, and times how long ecCodes takes to read each.

    /usr/bin/python3 gribReference.py FOLDER

Prints {"file": milliseconds}, the best of several runs. Debian: apt-get install python3-eccodes gdal-bin
"""

import json
import os
import subprocess
import sys
import time

import eccodes as ec
import numpy as np

os.chdir(sys.argv[1])
COLUMNS, ROWS = 1440, 721
lat, lng = np.meshgrid(np.linspace(np.pi / 2, -np.pi / 2, ROWS), np.arange(COLUMNS) * np.pi / 720, indexing='ij')
gusty = np.random.default_rng(1).normal(size=(2, ROWS, COLUMNS)) * 0.3
east = 12 * np.cos(3 * lat) * np.sin(4 * lng + 2 * lat) + 8 * np.cos(2 * lat) + gusty[0]
north = 9 * np.sin(5 * lat) * np.cos(3 * lng) + gusty[1]


def write(name, packing):
    with open(name, 'wb') as file:
        for number, values in ((2, east), (3, north)):
            handle = ec.codes_grib_new_from_samples('regular_ll_sfc_grib2')
            ec.codes_set(handle, 'packingType', packing)
            for key, value in dict(
                bitsPerValue=16, Ni=COLUMNS, Nj=ROWS,
                latitudeOfFirstGridPointInDegrees=90, latitudeOfLastGridPointInDegrees=-90,
                longitudeOfFirstGridPointInDegrees=0, longitudeOfLastGridPointInDegrees=359.75,
                iDirectionIncrementInDegrees=0.25, jDirectionIncrementInDegrees=0.25,
                discipline=0, parameterCategory=2, parameterNumber=number, typeOfFirstFixedSurface=103,
                scaleFactorOfFirstFixedSurface=0, scaledValueOfFirstFixedSurface=10,
            ).items():
                ec.codes_set(handle, key, value)
            ec.codes_set_values(handle, values.ravel())
            ec.codes_write(handle, file)


def read(name):
    with open(name, 'rb') as file:
        while handle := ec.codes_grib_new_from_file(file):
            ec.codes_get_values(handle)
            ec.codes_release(handle)


def best_ms(name):
    times = []
    for _ in range(7):
        start = time.perf_counter()
        read(name)
        times.append((time.perf_counter() - start) * 1000)
    return min(times)


write('ccsds.grib2', 'grid_ccsds')
write('simple.grib2', 'grid_simple')
options = ['DATA_ENCODING=COMPLEX_PACKING', 'SPATIAL_DIFFERENCING_ORDER=2', 'NBITS=12']
flags = [part for option in options for part in ('-co', option)]
subprocess.run(['gdal_translate', '-q', '-of', 'GRIB', *flags, 'simple.grib2', 'complex.grib2'], check=True)
print(json.dumps({name: best_ms(name) for name in ('ccsds.grib2', 'complex.grib2')}))
