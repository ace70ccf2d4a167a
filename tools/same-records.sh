#!/bin/sh
# A battle comes out the same in every build, or client and server would disagree about who has won. This builds the
# release, the one with sanitizers, and a release by clang, and compares the records of a hundred battles.
set -eu
cd "$(dirname "$0")/.."
tools/setup.sh sanitize
first=
compare() {
  cmake --build "build/$1" --target tool-battle-record >"build/$1/records.log" || { cat "build/$1/records.log"; exit 1; }
  records=$("build/$1/tool-battle-record")
  echo "$records $1"
  [ "${first:=$records}" = "$records" ] || { echo "The records of $1 differ."; exit 1; }
}
cmake --preset release >/dev/null
compare release
cmake --preset sanitize >/dev/null
compare sanitize
cmake --preset release -B build/clang --toolchain "$PWD/tools/clang.cmake" >/dev/null
compare clang
