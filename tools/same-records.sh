#!/bin/sh
# A battle comes out the same in every build, or client and server would disagree about who has won. This builds the
# release, the sanitizer build and, where clang is installed, a third one, and compares the records of a hundred battles.
set -eu
cd "$(dirname "$0")/.."
first=
compare() {
  cmake --build "build/$1" --target tool-battle-record >"build/$1/records.log" || { cat "build/$1/records.log"; exit 1; }
  records=$("build/$1/tool-battle-record")
  echo "$records $1"
  [ "${first:=$records}" = "$records" ] || { echo "The records of $1 differ."; exit 1; }
}
cmake --preset release >/dev/null
compare release
cmake --preset test >/dev/null
compare test
clang=$(command -v clang++-16 || command -v clang++ || true)
[ -n "$clang" ] || { echo "No clang here: only g++ was compared."; exit 0; }
cmake --preset release -B build/clang -D CMAKE_CXX_COMPILER="$clang" >/dev/null
compare clang
