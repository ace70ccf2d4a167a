#!/bin/sh
# alone.sh [COMMIT [AT-MOST]]: compiles by itself each source and header that has changed since COMMIT, by default since the
# commit before the last one, but no more than AT-MOST files. The usual build compiles twenty sources together, which hides
# a missing include.
set -eu
cd "$(dirname "$0")/.."
since=${1:-HEAD^} most=${2:-10000}
git rev-parse -q --verify "$since" >/dev/null || { echo "$0: $since is not known here, nothing compared"; exit 0; }
flags="-std=c++20 -Wall -Wextra -Wno-missing-field-initializers
  -Isrc -I. -Ibuild/release/generated -DQEL_DATA_FOLDER=\"\" -DQEL_EDITION=0 $(pkg-config --cflags sdl2 freetype2 harfbuzz)"
changed=$(git diff --name-only "$since" -- src server | grep -E '\.(h|cpp)$' || true)
# For a changed header, its own source is compiled, too.
printf '%s\n' "$changed" "$(echo "$changed" | sed 's/\.h$/.cpp/')" | sort -u | xargs -r ls 2>/dev/null |
  head -n "$most" | xargs -r -P "$(nproc)" -I{} c++ -fsyntax-only $flags -include {} -x c++ /dev/null
