#!/usr/bin/env bash
# shards.sh N ROOT SCRIPT OUT [args]: runs N shards, joins their lines
n=$1; root=$2; name=$3; out=$4; shift 4
for i in $(seq 0 $((n-1))); do SHARD=$i SHARDS=$n /tmp/shore/run.sh "$root" "$name" "$@" > "$out.$i" 2> "$out.err.$i" & done; wait
for i in $(seq 0 $((n-1))); do cat "$out.$i"; cat "$out.err.$i" >&2; done | sort > "$out"; rm -f "$out".[0-9] "$out".err.[0-9]; wc -l "$out"
