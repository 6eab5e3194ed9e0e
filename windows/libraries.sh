#!/usr/bin/env bash
# libraries.sh FOLDER [library...]: builds the libraries that the game needs on Windows from Debian's sources into the folder:
# static, but for those that a player may replace by others (OpenAL32.dll, libsndfile.dll). What stands there already is kept. JOBS says how many processes compile.
set -uo pipefail
export WINDOWS_LIBRARIES=$(mkdir -p "$1" && cd "$1" && pwd); shift
here=$(cd "$(dirname "$0")" && pwd)
work=$WINDOWS_LIBRARIES/work target=x86_64-w64-mingw32 jobs=${JOBS:-$(nproc)}
mkdir -p "$work"/archives "$WINDOWS_LIBRARIES"/{include,lib/pkgconfig,logs,made,licences}
exec 9>"$WINDOWS_LIBRARIES/lock" && flock 9  # another checkout may be at it
export PKG_CONFIG_LIBDIR=$WINDOWS_LIBRARIES/lib/pkgconfig
all=(headers maths gtest fmt physfs zstd freetype stb tinygltf meshoptimizer bullet recast epoxy sdl2
     ogg vorbis flac opus mpg123 lame sndfile sodium enet openal curl)

# Where apt has its packages from, it has their sources too; it needs to be told so. These are files of our own: the
# machine's settings stay as they are.
download() {  # package, release of the distribution
    local own=$work/apt/$2 file here_release
    here_release=$(. /etc/os-release && echo "$VERSION_CODENAME")
    local apt=(apt-get -o Dir::Etc::SourceList=/dev/null -o "Dir::Etc::SourceParts=$own/sources" -o "Dir::State::Lists=$own/lists")
    mkdir -p "$own"/{sources,lists/partial}
    for file in /etc/apt/sources.list /etc/apt/sources.list.d/*; do
        case $file in
        *.list) sed -n "s/^deb /deb-src /p" "$file" ;;
        *.sources) sed "s/^Types:.*/Types: deb-src/" "$file" ;;
        *) continue ;;
        esac | sed "s/\b$here_release\b/$2/g" >"$own/sources/$(basename "$file")"
    done 2>/dev/null
    "${apt[@]}" source --download-only "$1" || { "${apt[@]}" update && "${apt[@]}" source --download-only "$1"; }
}

unpacked() {  # source package: prints its folder
    local to=$work/$1 archive release=bookworm
    case $1 in enet | openal-soft) release=trixie ;; esac  # the older ones are incomplete
    if [ ! -d "$to" ]; then
        (cd "$work/archives" && download "$1" "$release") >&2
        if ! dpkg-source --no-check -x "$work/archives/$1"_*.dsc "$to" >&2; then  # parts are missing: without Debian's patches
            archive=$(ls "$work/archives/$1"_*.orig.tar.* | grep -v asc) || return 1
            rm -rf "$to" && mkdir "$to" && tar xf "$archive" -C "$to" --strip-components=1
        fi
        cat "$to"/debian/copyright "$to"/{LICENSE,COPYING}* 2>/dev/null >"$WINDOWS_LIBRARIES/licences/$1.txt"
    fi
    echo "$to"
}
with_cmake() {  # source package[/folder], options...
    local from; from=$(unpacked "${1%%/*}") || return 1
    [[ $1 == */* ]] && from+=/${1#*/}
    cmake -S "$from" -B "$from/made" -G Ninja --toolchain "$here/toolchain.cmake" -DCMAKE_BUILD_TYPE=Release \
          -DCMAKE_INSTALL_PREFIX="$WINDOWS_LIBRARIES" -DCMAKE_INSTALL_LIBDIR=lib -DBUILD_SHARED_LIBS=OFF "${@:2}" &&
        cmake --build "$from/made" -j "$jobs" && cmake --install "$from/made"
}
with_configure() {  # source package, options...
    local from; from=$(unpacked "$1") || return 1
    cd "$from" && { [ -x configure ] || autoreconf -fi; } &&
        ./configure --host=$target CC=$target-gcc-posix CXX=$target-g++-posix --prefix="$WINDOWS_LIBRARIES" \
                    --disable-shared --enable-static "${@:2}" && make -j "$jobs" && make install
}
one_file() {  # name, source, options...
    $target-g++-posix -O2 -fwrapv -idirafter "$WINDOWS_LIBRARIES/include" -I"$WINDOWS_LIBRARIES/include/stb" \
                      "${@:3}" -c "$2" -o "$work/$1.o" &&
        $target-gcc-ar-posix rcs "$WINDOWS_LIBRARIES/lib/lib$1.a" "$work/$1.o"
}

headers() { ln -sfn /usr/include/glm /usr/include/nlohmann /usr/include/stb "$WINDOWS_LIBRARIES/include/"; }
maths() {  # Windows' own functions are 4 to 15 times as fast as the compiler's
    printf '%s\n' 'LIBRARY msvcrt.dll' EXPORTS expf {sin,cos,tan,asin,acos,atan,atan2,log,log10,pow,fmod}{,f} >"$work/maths.def" &&
        $target-dlltool -d "$work/maths.def" -l "$WINDOWS_LIBRARIES/lib/libmaths.a"
}
gtest() { with_cmake googletest -DBUILD_GMOCK=OFF; }
fmt() { with_cmake fmtlib -DFMT_TEST=OFF -DFMT_DOC=OFF; }
physfs() { with_cmake libphysfs -DPHYSFS_BUILD_SHARED=OFF -DPHYSFS_BUILD_TEST=OFF -DPHYSFS_BUILD_DOCS=OFF; }
zstd() { with_cmake libzstd/build/cmake -DZSTD_BUILD_PROGRAMS=OFF -DZSTD_BUILD_SHARED=OFF -DZSTD_BUILD_TESTS=OFF; }
freetype() {
    with_cmake freetype -DFT_DISABLE_HARFBUZZ=ON -DFT_DISABLE_BROTLI=ON -DFT_DISABLE_PNG=ON -DFT_DISABLE_BZIP2=ON \
               -DFT_DISABLE_ZLIB=ON
}
stb() {
    printf '#include "%s"\n' stb_image.h stb_image_write.h stb_dxt.h >"$work/stb.c" &&
        one_file stb "$work/stb.c" -x c -DSTB_{IMAGE,IMAGE_WRITE,DXT}_IMPLEMENTATION
}
tinygltf() {
    local from; from=$(unpacked tinygltf) &&
        cp "$from/tiny_gltf.h" "$WINDOWS_LIBRARIES/include/" && one_file tinygltf "$from/tiny_gltf.cpp" -std=c++17
}
meshoptimizer() { with_cmake meshoptimizer; }
bullet() {  # the only part that looks for OpenGL is the demos
    with_cmake bullet -DBUILD_BULLET2_DEMOS=OFF -DBUILD_CPU_DEMOS=OFF -DBUILD_OPENGL3_DEMOS=OFF -DBUILD_EXTRAS=OFF \
               -DBUILD_UNIT_TESTS=OFF -DBUILD_BULLET3=OFF -DINSTALL_LIBS=ON -DUSE_GLUT=OFF \
               -DCMAKE_DISABLE_FIND_PACKAGE_OpenGL=ON
}
recast() {
    with_cmake recastnavigation -DRECASTNAVIGATION_DEMO=OFF -DRECASTNAVIGATION_TESTS=OFF -DRECASTNAVIGATION_EXAMPLES=OFF
}
epoxy() {
    local from; from=$(unpacked libepoxy) || return 1
    cat >"$work/meson.txt" <<END
[binaries]
c = '$target-gcc-posix'
ar = '$target-gcc-ar-posix'
strip = '$target-strip'
[host_machine]
system = 'windows'
cpu_family = 'x86_64'
cpu = 'x86_64'
endian = 'little'
END
    meson setup "$from/made" "$from" --cross-file "$work/meson.txt" --prefix "$WINDOWS_LIBRARIES" --libdir lib \
          --buildtype release --default-library static -Dtests=false -Degl=no -Dglx=no -Dx11=false &&
        ninja -j "$jobs" -C "$from/made" install
}
sdl2() { with_cmake libsdl2 -DSDL_SHARED=OFF -DSDL_STATIC=ON -DSDL_TEST=OFF; }
ogg() { with_cmake libogg -DBUILD_TESTING=OFF -DINSTALL_DOCS=OFF; }
vorbis() { with_cmake libvorbis; }
flac() {
    with_cmake flac -DBUILD_PROGRAMS=OFF -DBUILD_EXAMPLES=OFF -DBUILD_TESTING=OFF -DBUILD_DOCS=OFF -DBUILD_CXXLIBS=OFF \
               -DINSTALL_MANPAGES=OFF -DWITH_STACK_PROTECTOR=OFF
}
opus() { with_configure opus --disable-doc --disable-extra-programs --disable-stack-protector "CFLAGS=-O2 -D_FORTIFY_SOURCE=0"; }
mpg123() { with_configure mpg123 --disable-components --enable-libmpg123 --disable-modules --with-audio=dummy; }
lame() { with_configure lame --disable-frontend --disable-decoder --disable-gtktest; }
sndfile() {  # its codecs come all or none, and lie in its DLL
    with_cmake libsndfile -DBUILD_PROGRAMS=OFF -DBUILD_EXAMPLES=OFF -DBUILD_TESTING=OFF -DENABLE_CPACK=OFF \
               -DCMAKE_C_FLAGS=-DFLAC__NO_DLL -DBUILD_SHARED_LIBS=ON -DCMAKE_SHARED_LINKER_FLAGS=-static \
               -DCMAKE_C_STANDARD_LIBRARIES=-lshlwapi &&
        sed -i '/^Requires.private/d; /^Libs.private/d' "$PKG_CONFIG_LIBDIR/sndfile.pc"
}
sodium() { with_configure libsodium; }
enet() {
    with_cmake enet && printf '%s\n' "Name: libenet" "Description: ENet" "Version: 1.3.18" "Cflags: -I$WINDOWS_LIBRARIES/include" \
                              "Libs: -L$WINDOWS_LIBRARIES/lib/static -lenet -lws2_32 -lwinmm" >"$PKG_CONFIG_LIBDIR/libenet.pc"
}
openal() {
    with_cmake openal-soft -DALSOFT_EXAMPLES=OFF -DALSOFT_UTILS=OFF -DALSOFT_TESTS=OFF -DALSOFT_INSTALL_CONFIG=OFF \
               -DBUILD_SHARED_LIBS=ON -DCMAKE_SHARED_LINKER_FLAGS=-static
}
curl() {  # with Windows' own certificates
    with_cmake curl -DBUILD_CURL_EXE=OFF -DBUILD_TESTING=OFF -DCURL_USE_SCHANNEL=ON -DHTTP_ONLY=ON -DCURL_USE_LIBSSH2=OFF \
               -DUSE_LIBIDN2=OFF -DCURL_USE_LIBPSL=OFF -DCURL_ZLIB=OFF -DCURL_BROTLI=OFF -DCURL_ZSTD=OFF -DENABLE_MANUAL=OFF
}

[ $# -gt 0 ] || set -- "${all[@]}"
failed=0
for library in "$@"; do
    made=$WINDOWS_LIBRARIES/made/$library  # built again when its lines above have changed
    [ "$(cat "$made" 2>/dev/null)" = "$(declare -f "$library")" ] && continue
    began=$SECONDS
    if ($library) >"$WINDOWS_LIBRARIES/logs/$library" 2>&1 </dev/null; then
        echo "$library: $((SECONDS - began)) s"
        declare -f "$library" >"$made"
    else
        echo "$library failed: $WINDOWS_LIBRARIES/logs/$library"; failed=1
    fi
done
# The game has a plain `main`, and the compiler's own libraries are linked by the compiler.
sed -i 's/ -Dmain=SDL_main//; s/-lmingw32\b//g; s/-mwindows\b//g; s/-lSDL2main\b//g; s/ -l\?pthread\b//g; s/ -pthread\b//g' "$PKG_CONFIG_LIBDIR"/*.pc
[ $failed = 0 ] && rm -rf "$work"
exit $failed
