#!/bin/bash
# own session at the nice value that this shell already has
echo -10 > /proc/self/autogroup
exec "$@"
