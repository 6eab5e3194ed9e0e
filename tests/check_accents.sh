#!/usr/bin/env bash
# Texts of the game are read with all their accents: written so, or known to game/core/accent_words.cpp. Found are words
# that Portuguese has only with an accent, most of them by their ends ("missao", "possivel").
set -u
cd "$(dirname "$0")/.."
ends='[a-z]+(ao|oes|ivel|iveis|[ao]rios?|encias?|ancias?|issim[ao]s?)'
whole='agua|ate|comeco|ha|ja|mes|ninguem|nucleos?|onibus|proxim[ao]s?|sera|so|tambem|triangulos?|ultim[ao]s?|unic[ao]s?|voces?'
right='ao|caos|scenario'  # as they are
known=$(grep -oE '\{"[a-z]+"' game/core/accent_words.cpp | tr -d '{"' | paste -sd'|')
# Texts are literals with a space; a "%d" or "\n" before a word is none of its letters.
found=$(grep -rnoE '"([^"\\]|\\.)* ([^"\\]|\\.)*"' game --include='*.cpp' --include='*.h' | sed -E 's/\\n|%[0-9.]*[a-z]/ /g' |
    grep -iP "^[^\"]*\".*(?<![\p{L}_])(?!($known|$right)(?![\p{L}_]))($ends|$whole)(?![\p{L}_])")
[ -z "$found" ] && exit 0
echo "$found"
exit 1
