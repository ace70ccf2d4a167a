#!/bin/sh
# Installs the Debian packages that the build needs, if any is missing.
set -eu
packages="g++ clang-16 libclang-rt-16-dev cmake ninja-build ccache lld pkg-config libgtest-dev rapidjson-dev libboost-dev libssl-dev
libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libfreetype-dev libharfbuzz-dev libsqlite3-dev
libgles-dev libegl-dev libgl1-mesa-dri fonts-lato fonts-averia-serif-gwf fonts-wqy-microhei"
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
