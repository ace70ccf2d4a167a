#!/bin/sh
# Installs the Debian packages that are missing: setup.sh for playing, setup.sh test for the tests, too, and setup.sh
# sanitize for the build with sanitizers.
set -eu
packages="g++ cmake ninja-build lld pkg-config rapidjson-dev libboost-dev libssl-dev
libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libfreetype-dev libharfbuzz-dev libsqlite3-dev
libgles-dev libegl-dev libgl1-mesa-dri fonts-lato fonts-averia-serif-gwf fonts-wqy-microhei
fonts-dejavu-core ca-certificates"
case "${1:-}" in
  test) packages="$packages libgtest-dev" ;;
  sanitize)
    # The same version as in clang.cmake. llvm adds line numbers to the reports of the sanitizers.
    if grep -qs '^12' /etc/debian_version; then clang=-16; else clang=; fi
    packages="$packages libgtest-dev ccache clang$clang libclang-rt$clang-dev llvm$clang"
    ;;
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
if ! $run true; then
  echo "Only root can install them. As root, once: '$(realpath "$0")' ${1:-}"
  echo "Then go on here as yourself."
  exit 1
fi
# One package source may fail while others work. If a package is really missing, the installation names it.
$run apt-get update -q || true
# A new machine may still be busy with updates of its own.
$run env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends \
  -o DPkg::Lock::Timeout=600 $missing
