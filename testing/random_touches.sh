#!/bin/bash
# Plays at random in a window, on one screen after the other, until the program fails or the time is over:
#   testing/random_touches.sh MINUTES PROGRAM ARGUMENT...
minutes=$1
play=("${@:2}")
. "$(dirname "$0")/window.sh"
# The tutorial has a way of its own, the notice of a second program is no scene to begin with, and the pages of a
# festival have nothing to show between two of them.
scenes=($(basename -s .scene.json "$(dirname "$0")"/../content/screens/*.scene.json | grep -vE 'Tutorial|already_open|EventMarathon'))
keys=(Escape Escape Escape d f j k Up Down Left Right Return a F11)
x() { echo $((RANDOM % 1280)); }
y() { echo $((RANDOM % 720)); }
while [ $SECONDS -lt $((minutes * 60)) ]; do
  scene=${scenes[RANDOM % ${#scenes[@]}]}
  echo "$scene"
  begin --scene "$scene"
  await 120 seen_scene >/dev/null
  for _ in {1..150}; do
    case $((RANDOM % 10)) in
      0) drag $(x) $(y) $(x) $(y) ;;
      1 | 2) xdotool key "${keys[RANDOM % ${#keys[@]}]}" ;;
      3) xdotool mousemove $(x) $(y) click $((4 + RANDOM % 2)) ;;
      *) click $(x) $(y) ;;
    esac
    kill -0 $program 2>/dev/null || break  # home's back key leaves the game
  done
  end
done
