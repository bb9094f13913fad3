#!/bin/bash
# Every refusal of the server that the game shows has a title and a text in both languages.
cd "$(dirname "$0")/../../.." || exit 1
missing=$(
  sed -nE 's/^ *([A-Za-z]+) = (3[0-9]{6}|1181[0-9]{3}),.*/\1 \2/p' tools/server/game/errors.h | while read -r name number; do
    for texts in content/builtin/message/*/network_message.json; do
      for id in "WRD${number}E" "WRD${number}E_TITLE"; do
        grep -qE "\"$id\", \"M\": \"[^\"]" "$texts" || echo "$texts lacks $id, for $name"
      done
    done
  done
)
[ -z "$missing" ] || { echo "$missing"; exit 1; }
