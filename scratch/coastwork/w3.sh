cd /work/coast
node --max-old-space-size=5000 tools/run.mjs /tmp/coastwork/tiles3.ts && TILES=land3 RESULT=/tmp/coastwork/w3.bin node --max-old-space-size=6000 --max-semi-space-size=64 tools/run.mjs /tmp/coastwork/devland.ts
