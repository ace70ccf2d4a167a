#!/bin/sh
# Compares the records of a hundred battles in three builds: the release, the build with sanitizers, and a release by clang.
# They must be equal, because client and server would otherwise disagree about who has won.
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
