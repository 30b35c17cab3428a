#!/usr/bin/env python3
"""Packs the bundles of assets/bundles.py: zip files with a manifest, and a list of them all for each platform.

usage: pack_bundles.py bundles.py PACKED_ASSETS OUTPUT
"""

import hashlib
import json
import runpy
import sys
import zipfile
from pathlib import Path

PLATFORMS = ["Android", "iOS", "WebGL"]


def asset(name, path, assets, pictures, form):
    """Its line in the manifest, and its content."""
    kind, _, rest = path.partition("/")
    if kind == "art" and rest in pictures:
        return dict(name=name, type="sprite", file=f"{name}.png", picture=pictures[rest]), (assets / (path + form)).read_bytes()
    if kind == "sounds" and (assets / f"{path}.ogg").exists():
        return dict(name=name, type="sound", file=f"{name}.ogg"), (assets / f"{path}.ogg").read_bytes()
    if kind == "views" and (assets / f"{path}.xml").exists():
        return dict(name=name, type="view", file=name), rest.encode()
    sys.exit(f"bundles.py: error: '{name}' should be {path}, but there is no such thing")


def pack(path, parts):
    """The same content always gives the same file. Returns its hash."""
    path.parent.mkdir(parents=True, exist_ok=True)
    with zipfile.ZipFile(path, "w") as bundle:
        manifest = json.dumps({"assets": [line for line, _ in parts]}, indent=1)
        for file, content in [("manifest.json", manifest.encode()), *((line["file"], content) for line, content in parts)]:
            bundle.writestr(zipfile.ZipInfo(file), content, zipfile.ZIP_STORED)
    return hashlib.md5(path.read_bytes()).hexdigest()


def pack_all(bundles, assets, output, platforms=PLATFORMS, form=".png"):
    """form: what the names of the pictures' files end in."""
    pictures = {line.partition("\t")[0]: line for line in (assets / "art/index.tsv").read_text().splitlines()}
    entries = []
    for name, content in bundles.items():
        parts = [asset(part, path, assets, pictures, form) for part, path in content.items()]
        entries.append({"name": name, "hash": pack(output / name, parts), "dependencies": []})
    line = dict(name="assetbundlemanifest", type="text", file="assetbundlemanifest.json")
    for platform in platforms:
        pack(output / platform, [(line, json.dumps(entries, indent=1).encode())])


if __name__ == "__main__":
    pack_all(runpy.run_path(sys.argv[1])["bundles"](), Path(sys.argv[2]), Path(sys.argv[3]))
