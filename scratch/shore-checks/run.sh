#!/usr/bin/env bash
# run.sh ROOT SCRIPT [args]: runs a check in a project folder; LAND=file of the coastline
root=$1; name=$2; shift 2; tmp="zz-$name-$$"; cd "$root" || exit 1
cp "/tmp/shore/checks/$name.ts" "tools/$tmp.ts"; trap 'rm -f "$root/tools/$tmp.ts"' EXIT
NODE_OPTIONS=--max-old-space-size=3000 nice -n 3 node tools/run.mjs "tools/$tmp.ts" "$@"
