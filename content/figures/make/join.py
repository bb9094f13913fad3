#!/usr/bin/env python3
"""Joins the painted parts of a face, so that they take two draw calls instead of six.

    join.py ../models/chr001_1_head.glb ...

Mouth, cheeks and brows become the part "face", both eyes the part "eyes". The colors of their corners tell what they
are, see the shaders "face" and "eye". A joined head does not change.
"""
import struct, sys, zlib

from round import Model

PARTS = {'eyes': ('eye_L', 'eye_R'), 'face': ('mouth', 'cheek', 'brow_L', 'brow_R')}
MARKS = {
    'eye_L': (1, 0, 0, 0),
    'eye_R': (0, 1, 0, 0),
    'brow_L': (1, 0, 0, 0),
    'brow_R': (0, 1, 0, 0),
    'cheek': (0, 0, 1, 0),
}


def pixels(png):
    """Rows of red, green and blue."""
    at, data = 8, b''
    while at < len(png):
        length, kind = struct.unpack_from('>I4s', png, at)
        part, at = png[at + 8 : at + 8 + length], at + 12 + length
        if kind == b'IHDR':
            width, height, depth, color = struct.unpack_from('>IIBB', part)
            assert (depth, color) == (8, 2)
        elif kind == b'IDAT':
            data += part
    data, rows, size = zlib.decompress(data), [bytes(width * 3)], width * 3
    for y in range(height):
        kind, row = data[y * (size + 1)], bytearray(data[y * (size + 1) + 1 : (y + 1) * (size + 1)])
        for i in range(size):
            left, up, corner = (row[i - 3], rows[-1][i], rows[-1][i - 3]) if i > 2 else (0, rows[-1][i], 0)
            paeth = min((left, up, corner), key=lambda x: abs(left + up - corner - x))
            row[i] = (row[i] + (0, left, up, (left + up) // 2, paeth)[kind]) & 255
        rows.append(bytes(row))
    return [[row[x : x + 3] for x in range(0, size, 3)] for row in rows[1:]]


def keep_used(gltf, changed):
    """Drops materials, textures and lists that no part refers to any more."""

    def compact(kind, users):
        used = sorted({user[key] for user, key in users})
        for user, key in users:
            user[key] = used.index(user[key])
        gltf[kind] = [gltf[kind][i] for i in used]
        return used

    primitives = [p for m in gltf['meshes'] for p in m['primitives']]
    compact('materials', [(p, 'material') for p in primitives])
    compact('textures', [(m['pbrMetallicRoughness']['baseColorTexture'], 'index') for m in gltf['materials']])
    used = compact(
        'accessors',
        [(p['attributes'], name) for p in primitives for name in p['attributes']]
        + [(p, 'indices') for p in primitives]
        + [(s, 'inverseBindMatrices') for s in gltf['skins']],
    )
    return {used.index(i): rows for i, rows in changed.items() if i in used}


for path in sys.argv[1:]:
    model = Model(path)
    gltf, changed = model.gltf, {}
    names = [m['name'] for m in gltf['materials']]
    if 'eyes' in names:
        continue
    image = gltf['images'][
        gltf['textures'][gltf['materials'][names.index('mouth')]['pbrMetallicRoughness']['baseColorTexture']['index']][
            'source'
        ]
    ]
    view = gltf['bufferViews'][image['bufferView']]
    paint = pixels(model.binary[view.get('byteOffset', 0) :][: view['byteLength']])

    def color_at(uv):  # a mouth has a few plain colors
        return [x / 255 for x in paint[int(uv[1] * len(paint))][int(uv[0] * len(paint[0]))]] + [1]

    for mesh in gltf['meshes']:
        by_name = {names[p['material']]: p for p in mesh['primitives']}
        mesh['primitives'] = [by_name['head']]
        for part, its in PARTS.items():
            lists, triangles = {}, []
            for name in its:
                rows = {key: model.read(i) for key, i in by_name[name]['attributes'].items()}
                count = len(rows['POSITION'])
                rows['COLOR_0'] = (
                    [MARKS[name]] * count if name in MARKS else [color_at(uv) for uv in rows['TEXCOORD_0']]
                )
                triangles += [[r[0] + len(lists.get('POSITION', []))] for r in model.read(by_name[name]['indices'])]
                for key, values in rows.items():
                    lists.setdefault(key, []).extend(values)
            joined = by_name[its[-1]]  # its texture serves the others, too
            changed[joined['indices']] = triangles
            changed.update({joined['attributes'][key]: values for key, values in lists.items()})
            mesh['primitives'].append(joined)
    for part, its in PARTS.items():
        gltf['materials'][names.index(its[-1])]['name'] = part
    model.write(path, keep_used(gltf, changed))
