#!/usr/bin/env bash
# Includes point downward: a folder includes itself and those before it in its order, and engine/ never game/.
# Only audio, render and app may name the libraries of sound, drawing and windows.
set -u
cd "$(dirname "$0")/.."
engine=(base tree data files physics nav anim scene input ui net audio render app)
game=(core/tables shared core content worldkit distribution menu/settings player/body weapons vehicles maps player loot
      wildlife bots hud cameras match battle_royale net menu start)
bad=0

# The place of a path in an order: that of the longest folder that it lies in.
check() {  # top folder, its order...
    local top=$1; shift
    grep -rnE '#include "(engine|game|tools|standin)/' "$top" --include='*.h' --include='*.cpp' |
        awk -v top="$top" -v order="$*" '
            function place(path,    i, best, length_of_best) {
                best = 0; length_of_best = -1
                for (i = 1; i <= count; ++i)
                    if (index(path, top "/" folders[i] "/") == 1 && length(folders[i]) > length_of_best) {
                        best = i; length_of_best = length(folders[i])
                    }
                return best
            }
            BEGIN { count = split(order, folders, " ") }
            {
                split($0, parts, ":"); match($0, /"[^"]*"/); to = substr($0, RSTART + 1, RLENGTH - 2)
                from = place(parts[1])
                if (!from) {
                    if (parts[1] ~ "^" top "/[^/]*/") { print "in no order: " parts[1]; next }
                    from = count + 1  # the program itself
                }
                down = index(to, "engine/") == 1 && top == "game"
                if (index(to, top "/") == 1) down = place(to) > 0 && place(to) <= from
                if (!down) print "points up: " $0
            }'
}
while IFS= read -r line; do echo "$line"; bad=1; done < <(check engine "${engine[@]}"; check game "${game[@]}")
while IFS= read -r line; do echo "belongs to another folder: $line"; bad=1; done < <(
    grep -rnE '#include <(SDL|AL/|sndfile|epoxy|GL/|GLES|EGL)' engine game --include='*.h' --include='*.cpp' |
        grep -vE '^engine/audio/[^:]*:[0-9]+:#include <AL/|^engine/data/[^:]*:[0-9]+:#include <sndfile|^engine/render/[^:]*:[0-9]+:#include <epoxy|^engine/app/[^:]*:[0-9]+:#include <SDL')
exit $bad
