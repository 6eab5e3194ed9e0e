#!/usr/bin/env bash
# Includes point downward: a folder of engine/ includes itself and those before it, and never game/.
# Only audio, render and app may name the libraries of sound, drawing and windows.
set -u
cd "$(dirname "$0")/.."
order=(base tree data files physics anim scene input ui net audio render app)
bad=0
for i in "${!order[@]}"; do
    allowed=$(IFS='|'; echo "${order[*]:0:i+1}")
    while IFS= read -r line; do
        echo "points up: $line"; bad=1
    done < <(grep -rnE '#include "(engine|game)/' "engine/${order[i]}" | grep -vE "#include \"engine/($allowed)/")
done
while IFS= read -r line; do echo "belongs to another folder: $line"; bad=1; done < <(
    grep -rnE '#include <(SDL|AL/|sndfile|epoxy|GL/|GLES|EGL)' engine game --include='*.h' --include='*.cpp' |
        grep -vE '^engine/audio/[^:]*:[0-9]+:#include <(AL/|sndfile)|^engine/render/[^:]*:[0-9]+:#include <epoxy|^engine/app/[^:]*:[0-9]+:#include <SDL')
exit $bad
