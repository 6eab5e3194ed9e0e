#!/usr/bin/env bash
# same_world.sh arm64|without_fma|imports BUILD SOURCES...
# Builds all worlds of tools/worlds in another way and compares what world_hash prints; or looks what the world's code
# imports.
# Ends with 77 where the tools for it are missing.
set -euo pipefail
way=$1 build=$2; shift 2
root=$(cd "$(dirname "$0")/.." && pwd)

need() { for tool in "$@"; do command -v "$tool" >/dev/null || { echo "skipped: $tool is not installed"; exit 77; }; done; }

other_build() {  # compiler, further settings...
    local compiler=$1; shift
    [ -f "$build/world_$way/build.ninja" ] ||
        cmake -S "$root/tools/world_hash" -B "$build/world_$way" -G Ninja -DCMAKE_CXX_COMPILER="$compiler" "$@"
    cmake --build "$build/world_$way"
}

compare() {  # command...
    "$build/bin/world_hash" | tee "$build/world_$way.txt"
    diff "$build/world_$way.txt" <("$@") || { echo "$way builds another world"; exit 1; }
}

case $way in
arm64)
    need clang++-16 qemu-aarch64
    other_build clang++-16 -DCMAKE_CXX_COMPILER_TARGET=aarch64-linux-gnu -DCMAKE_SYSTEM_NAME=Linux -DCMAKE_SYSTEM_PROCESSOR=aarch64 \
                -DCMAKE_EXE_LINKER_FLAGS="-static -fuse-ld=lld"
    compare qemu-aarch64 "$build/world_arm64/world_hash" ;;
without_fma)
    compare env GLIBC_TUNABLES=glibc.cpu.hwcaps=-AVX2_Usable,-FMA_Usable,-FMA,-AVX2 "$build/bin/world_hash" ;;
imports)
    # Of the maths library only what every processor rounds alike. Its sine and power differ between processors.
    exact='sqrt|floor|ceil|trunc|round|rint|nearbyint|lround|llround|lrint|llrint|fabs'
    maths=$("${CXX:-clang++-16}" -print-file-name=libm.a)
    grep -q GROUP "$maths" 2>/dev/null && maths=$(grep -o '/[^ ]*libm-[^ ]*\.a' "$maths")
    nm --defined-only "$maths" 2>/dev/null | awk 'NF == 3 {print $3}' | grep -vxE "($exact)[fl]?" | sort -u >"$build/maths.txt"
    grep -qx sin "$build/maths.txt" || { echo "the C library's maths was not found"; exit 1; }
    objects=()
    for source in "$@"; do
        found=("$build/${source%%/*}"/CMakeFiles/*.dir/"${source#*/}.o")
        [ -f "${found[0]}" ] || { echo "no object file of $source"; exit 1; }
        objects+=("${found[0]}")
    done
    wrong=$(nm -uA "${objects[@]}" | awk 'NR == FNR { maths[$1]; next } $NF in maths' "$build/maths.txt" -)
    [ -z "$wrong" ] || { echo "$wrong"; echo "Take engine/base/exact.h"; exit 1; } ;;
esac
