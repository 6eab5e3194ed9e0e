#!/usr/bin/env bash
# Every source is as clang-format writes it. Ends with 77 where the tool is missing.
set -u
cd "$(dirname "$0")/.."
command -v clang-format >/dev/null || { echo "skipped: clang-format is not installed"; exit 77; }
find engine game standin tests tools \( -name '*.h' -o -name '*.cpp' \) -print0 |
    xargs -0 -P "$(nproc)" -n 20 clang-format --dry-run -Werror && exit 0
echo "clang-format -i FILE... mends them"
exit 1
