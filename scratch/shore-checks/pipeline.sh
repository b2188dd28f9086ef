#!/usr/bin/env bash
# pipeline.sh land.bin : everything that hangs on the coast
set -e; cd /work/shore; cp "$1" data/land.bin
date; node tools/run.mjs tools/moles.ts
WRITE=1 /tmp/shore/run.sh /work/shore fixends > /tmp/shore/out/fixends.txt; grep -c MOVED /tmp/shore/out/fixends.txt || true
cat /tmp/shore/passages.base.txt > data/passages.txt; WRITE=1 FORCE=Cork /tmp/shore/run.sh /work/shore fixpass > /tmp/shore/out/fixpass.txt; grep -c APPROACH /tmp/shore/out/fixpass.txt; grep "MARK\|STILL\|ERR" /tmp/shore/out/fixpass.txt || true
date; node tools/run.mjs tools/passages.ts; date
