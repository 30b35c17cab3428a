#!/usr/bin/env bash
# Installs the Debian packages that are missing: those of tools/packages.txt, or of the lists that are named.
set -euo pipefail
cd "$(dirname "$0")"
missing=()
for package in $(cat "${@:-packages.txt}"); do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q ' installed$' || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit
echo "Installing: ${missing[*]}"
as_root=$([ "$(id -u)" = 0 ] || echo sudo)
$as_root apt-get update -qq
DEBIAN_FRONTEND=noninteractive $as_root apt-get install -y -qq --no-install-recommends "${missing[@]}" > /dev/null
