#!/bin/bash
# Names the lines that clang-format would change. Without clang-format-16 the test is skipped.
cd "$(dirname "$0")/.." || exit 1
command -v clang-format-16 >/dev/null || exit 77
find engine game gallery tools testing \( -name '*.h' -o -name '*.cpp' \) -print0 |
  xargs -0 -P 4 -n 50 clang-format-16 --dry-run -Werror
