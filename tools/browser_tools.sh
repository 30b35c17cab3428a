#!/usr/bin/env bash
# Runs a command among the tools that build for browsers. Debian 12 has none that know C++20: newer ones stand in a root
# of their own, 3 GB, made once.
set -euo pipefail
project=$(realpath "$(dirname "$0")/..")
root=${PIPVALE_BROWSER_TOOLS:-/var/lib/pipvale-browser-tools}
as_root=$([ "$(id -u)" = 0 ] || echo sudo)

# Whoever comes while they are being made waits for them.
exec 3< "$(dirname "$root")"
[ -d "$root" ] || flock 3
if [ ! -d "$root" ]; then
    echo "Installing the tools for browsers. This takes some minutes, but only once."
    $as_root rm -rf --one-file-system "$root.part"
    $as_root mmdebstrap --quiet --variant=apt \
        --include=emscripten,cmake,ninja-build,ccache,python3,libboost-dev,libfast-float-dev \
        trixie "$root.part" http://deb.debian.org/debian
    $as_root mkdir -p "$root.part/project" "$root.part/ccache"
    $as_root mv "$root.part" "$root"
fi
exec 3<&-

# From within, the project always stands in the same place, so that ccache knows the files of each copy of it.
exec $as_root unshare --mount bash -euc '
    project=$1 root=$2; shift 2
    mount --bind "$project" "$root/project"
    mount -t proc proc "$root/proc"
    exec chroot "$root" /usr/bin/env -i HOME=/root PATH=/usr/bin:/bin LANG=C.UTF-8 CCACHE_DIR=/ccache \
        sh -c '\''cd /project && exec "$@"'\'' - "$@"' - "$project" "$root" "$@"
