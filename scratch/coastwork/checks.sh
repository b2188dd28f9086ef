cd /work/coast
for r in "$@"; do echo "== $r"; node --max-old-space-size=6000 tools/run.mjs /tmp/coastwork/check.ts $BIN $r; done
