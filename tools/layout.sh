#!/bin/bash
# Names the files that clang-format and black would change. Without them the test is skipped.
cd "$(dirname "$0")/.." || exit 1
command -v clang-format-16 >/dev/null && command -v black >/dev/null || exit 77
find engine game gallery tools testing \( -name '*.h' -o -name '*.cpp' \) -print0 |
  xargs -0 -P 4 -n 50 clang-format-16 --dry-run -Werror || exit 1
black --check --quiet --line-length 120 --skip-string-normalization content tools testing ||
  { echo "black -l 120 -S content tools testing"; exit 1; }
