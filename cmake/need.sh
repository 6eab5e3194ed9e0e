# Sourced by ./run and ./test: installs the packages of a list (packages.txt) that are missing.
need_packages() {
    local missing=() package
    while read -r package; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done < <(sed 's/#.*//; /^\s*$/d' "${1:-packages.txt}")
    [ ${#missing[@]} -eq 0 ] && return 0
    echo "Installing: ${missing[*]}"
    local as_root=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null || { echo "These packages are missing, and installing them needs root: ${missing[*]}"; return 1; }
        as_root=(sudo)
    fi
    # A mirror may fail for a moment, and another program may be installing something.
    local apt=("${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q -o Acquire::Retries=5 -o DPkg::Lock::Timeout=300)
    "${apt[@]}" update || return 1
    "${apt[@]}" install -y --no-install-recommends "${missing[@]}"
}

build() {
    [ -f build/build.ninja ] || cmake -S . -B build -G Ninja || return 1
    cmake --build build "$@"
}
