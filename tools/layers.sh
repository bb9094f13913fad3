#!/bin/bash
# game/layers.txt has the order of the folders, the lowest first. A folder includes only what stands above it in that
# list; its tests also include what is in its subfolders. Headers in the subfolders of engine/ are for the engine, the
# packer and tests. The build stops when a file breaks this, and when a folder with sources has no line.
cd "$(dirname "$0")/.." || exit 1
grep -rE '^ *# *include "' --include='*.h' --include='*.cpp' engine game gallery tools testing | awk '
  function rank(path,   i, best) {
    for (i = 1; i <= count; i++)
      if (index(path, layer[i] "/") == 1 && length(layer[i]) > length(layer[best])) best = i
    return best
  }
  function complain(what) { print file ": " what; isWrong = 1 }
  FILENAME == "game/layers.txt" { layer[++count] = $0; next }
  {
    split($0, part, "\"")
    file = substr($0, 1, index($0, ":") - 1)
    mine = rank(file)
    folder = file
    sub("/[^/]*$", "", folder)
    if (!mine && file != "game/main.cpp") complain("its folder has no line in game/layers.txt")
    isTest = file ~ /(_(test|bench)\.cpp$|^testing\/)/
    if (part[2] ~ /^testing\//) {
      if (!isTest) complain("includes " part[2] ", which is for tests only")
    } else if (mine && rank(part[2]) > mine && !(isTest && index(part[2], folder "/") == 1))
      complain("includes " part[2] ", which comes later in game/layers.txt")
    if (part[2] ~ /^engine\/.*\// && file !~ /^(engine|tools\/pack)\// && !isTest)
      complain("includes " part[2] ", which is for the engine and the packer")
  }
  END { exit isWrong }' game/layers.txt -
