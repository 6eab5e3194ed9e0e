#!/usr/bin/env bash
# precompile.sh COMPILER...: compiles headers ahead and writes beside the outcome a sum of the files that went into it.
# The compiler's cache goes by that sum, since the compiler never writes the same bytes twice.
set -euo pipefail
"$@"
while [ $# -gt 1 ]; do
    case $1 in
    -o) made=$2 ;;
    -MF) read_files=$2 ;;
    esac
    shift
done
[[ $made == *.[gp]ch ]] || exit 0  # the source beside them, which CMake asks for, may name headers that are gone
sed 's/^[^ ]*: *//; s/\\$//' "$read_files" | xargs cat | sha256sum >"$made.sum"
