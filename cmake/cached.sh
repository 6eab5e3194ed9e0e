#!/usr/bin/env bash
# cached.sh COMPILER...: compiles by way of the compiler's cache. Files of the build are named from its own folder on: the
# cache goes by the names of headers that were compiled ahead, and one checkout would never find what another has made.
exec ccache "${@/#$PWD\//}"
