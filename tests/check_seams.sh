#!/usr/bin/env bash
# What nobody answers is silent. Lists the questions of game/shared/ that only their neutral answer meets, and the
# events that nobody hears or nobody announces.
set -u
cd "$(dirname "$0")/.."

found() { grep -rzohP "$1" --include='*.h' --include='*.cpp' "${@:2}" | tr '\0' '\n' | grep -oP '\w+' | sort -u; }
questions=$(found 'virtual\s[^;{(]*?(?<![~\w])\K\w+(?=\()' game/shared)
answers=$(found '\w+(?=\([^;]*\boverride\b)' game)
events=$(found 'Signal<[^;]*>\s+\K[\w,\s]+(?=;)' game/shared)
heard=$(found '\w+(?=\s*(\.connect\(|,\s*\[))' game)
announced=$(found '(\.|->|, )\K\w+(?=\()' game)
silent=$(
    comm -23 <(echo "$questions") <(echo "$answers") | sed 's/$/ is answered nowhere/'
    comm -23 <(echo "$events") <(echo "$heard") | sed 's/$/ is heard by nobody/'
    comm -23 <(echo "$events") <(echo "$announced") | sed 's/$/ is announced nowhere/'
)
! grep . <<<"$silent"
