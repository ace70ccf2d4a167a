#!/bin/sh
# Installs the Debian packages that are missing: setup.sh for playing, setup.sh test for the tests, too, and setup.sh
# sanitize for the build with sanitizers.
set -eu
packages="g++ cmake ninja-build lld pkg-config rapidjson-dev libboost-dev libssl-dev
libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libfreetype-dev libharfbuzz-dev libsqlite3-dev
libgles-dev libegl-dev libgl1-mesa-dri fonts-lato fonts-averia-serif-gwf fonts-wqy-microhei ca-certificates"
case "${1:-}" in
  test) packages="$packages libgtest-dev" ;;
  # llvm-16 names the lines in what the sanitizers report.
  sanitize) packages="$packages libgtest-dev ccache clang-16 libclang-rt-16-dev llvm-16" ;;
esac
if ! command -v apt-get >/dev/null; then
  echo "This is no Debian system. The build wants what these packages hold, and goes on with what is there:"
  echo "$packages"
  exit 0
fi
missing=
for package in $packages; do
  dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing="$missing $package"
done
[ -n "$missing" ] || exit 0
echo "Installing:$missing"
run=
[ "$(id -u)" = 0 ] || run=sudo
$run apt-get update -q
$run env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends $missing
