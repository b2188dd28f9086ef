#!/usr/bin/env bash
# draw.sh out.png box...
out=$1; shift; read -r w h < <(/tmp/shore/run.sh "${ROOT:-/work/shore}" draw "$out.html" "$@")
chromium --headless=new --no-sandbox --disable-gpu --hide-scrollbars --user-data-dir=/tmp/shore/chrome --window-size="$w,$h" --screenshot="$out" "file://$out.html" >/dev/null 2>&1; ls -la "$out"
