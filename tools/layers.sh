#!/bin/bash
# A lower folder never includes a higher one; the build stops when one does. Lowest first. What is not named here belongs
# to the folder around it.
layers=(
  engine
  game/framework
  game/api/records
  game/resources
  game/ui
  game/data/config
  game/data/master
  game/data/config/session
  game/sound
  game/data/player
  game/live/data
  game/live/notes
  game/live
  game
  examples
  tools
)
cd "$(dirname "$0")/.." || exit 1
printf '%s\n' "${layers[@]%%/*}" | sort -u | xargs grep -rE '^ *# *include "' --include='*.h' --include='*.cpp' | awk -v list="${layers[*]}" '
  function rank(path,   i, best) {
    for (i = 1; i <= count; i++)
      if (index(path "/", layer[i] "/") == 1 && length(layer[i]) > length(layer[best])) best = i
    return best
  }
  BEGIN { count = split(list, layer, " ") }
  {
    split($0, part, "\"")
    file = substr($0, 1, index($0, ":") - 1)
    if (rank(part[2]) > rank(file)) {
      print file ": includes " part[2] ", which stands above it"
      isWrong = 1
    }
  }
  END { exit isWrong }'
