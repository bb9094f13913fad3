#!/usr/bin/env python3
"""Closes the slits between the locks around a face, through which skin was seen up to the hairline.

    partings.py ../models/chr001_1_head.glb ...

A slit gets hair behind it, in the shade of the locks, down to where it is wide enough for a parting. (numpy)
"""
import math, sys

import numpy as np

paths, sys.argv[1:] = sys.argv[1:], []
from round import Model

MIDDLE = np.array([0, 0, -0.012])
TOP, LOWEST, STEP = 1.433, 1.368, 0.004  # metres
WIDE, TEMPLE = (3, 9), 39  # degrees from which on skin may be seen, over the forehead and at the temples
DEEP = 0.042  # metres that are closed at least
TIP, ARCH = 0.016, 0.016  # at a temple the hair ends in a point, over the forehead it parts
OVERLAP, ABOVE = 5, 0.0028  # degrees behind the locks; metres from the skin
ROWS = 6
SHADE = 0.55  # of hair behind a slit; a notch is filled with hair like that around it


def outermost(points, faces, degrees, y):
    """The last triangle in this direction, and its distance from the middle of the head."""
    a = math.radians(degrees)
    way, start = np.array([math.sin(a), 0, math.cos(a)]), MIDDLE + (0, y, 0)
    p, q, r = (points[faces[:, i]] for i in range(3))
    e, f = q - p, r - p
    h = np.cross(way, f)
    det = (e * h).sum(1)
    inverse = np.where(abs(det) > 1e-12, 1 / np.where(abs(det) > 1e-12, det, 1), 0)
    s = start - p
    u, k = (s * h).sum(1) * inverse, np.cross(s, e)
    v, t = (k @ way) * inverse, (f * k).sum(1) * inverse
    t = np.where((inverse != 0) & (u >= 0) & (v >= 0) & (u + v <= 1), t, 0)
    return int(t.argmax()), float(t.max())


def slits(points, faces, is_skin):
    """[(from, to, lowest height, whether it is a notch)] of gaps in the hair, in degrees from the front to her left."""
    found = []
    angles = np.arange(-80, 81, 1.0)
    rows = []
    for y in np.arange(TOP + 0.002, LOWEST, -STEP):
        seen = []
        for a in angles:
            i, distance = outermost(points, faces, a, y)
            seen.append(distance == 0 or is_skin[i])
        rows.append((y, seen))
    for y, seen in rows:
        i = 0
        while i < len(seen):
            j = i
            while j < len(seen) and seen[j]:
                j += 1
            if j > i and 0 < i and j < len(seen):
                first, last = angles[i], angles[j - 1]
                wide = WIDE[int(abs(first + last) / 2 > TEMPLE)]
                known = next((s for s in found if s[0] - 4 < last and first < s[1] + 4), None)
                if known is None:
                    is_notch = last - first >= 6 and wide > 3
                    found.append([first, last, y - DEEP * is_notch, is_notch, is_notch])
                elif not known[3]:
                    known[3] = last - first >= wide
                    if not known[3]:
                        known[:3] = min(first, known[0]), max(last, known[1]), y
            i = j + 1
    return [(first, last, low, is_notch) for first, last, low, _, is_notch in found]


for path in paths:
    model = Model(path)
    gltf = model.gltf
    if gltf['meshes'][0]['name'].endswith('_parted'):
        continue
    bone = next(i for i, j in enumerate(gltf['skins'][0]['joints']) if gltf['nodes'][j]['name'] == 'Head')
    changed, places = {}, None
    for mesh in gltf['meshes']:
        head = next(p for p in mesh['primitives'] if gltf['materials'][p['material']]['name'] == 'head')
        values = {name: model.read(i) for name, i in head['attributes'].items()}
        points = np.array(values['POSITION'])
        faces = np.array([r[0] for r in model.read(head['indices'])]).reshape(-1, 3)
        picture = np.array(values['TEXCOORD_0'])[faces].mean(1)
        is_skin = (picture[:, 1] > 0.5) & (picture[:, 0] < 0.62)
        places = places or slits(points, faces, is_skin)
        skin, hair = faces[is_skin], np.flatnonzero(np.array(values['TEXCOORD_0'])[:, 1] < 0.5)
        triangles = faces.tolist()
        for first, last, low, is_notch in places:
            shade, behind = (1, 2 * OVERLAP) if is_notch else (SHADE, OVERLAP)
            columns = np.linspace(first - behind, last + behind, max(4, round((last - first) / 2) + 3))
            start = len(values['POSITION'])
            for a in columns:
                aside = abs(
                    2 * (a - first + behind) / (last - first + 2 * behind) - 1
                )  # 0 in the middle, 1 behind the locks
                point = low - (TIP * (0.5 - aside) if abs(first + last) / 2 > TEMPLE else ARCH * aside)
                distance = 0.11
                for y in np.linspace(point, TOP, ROWS):  # the skull ends below the hair
                    distance = outermost(points, skin, a, y)[1] or distance
                    way = np.array([math.sin(math.radians(a)), 0, math.cos(math.radians(a))])
                    place = MIDDLE + (0, y, 0) + way * (distance + ABOVE)
                    near = hair[np.linalg.norm(points[hair] - place, axis=1).argmin()]
                    row = dict(
                        POSITION=place.tolist(),
                        NORMAL=way.tolist(),
                        TEXCOORD_0=values['TEXCOORD_0'][near],
                        COLOR_0=[shade, shade, shade, 1],
                        JOINTS_0=[bone, 0, 0, 0],
                        WEIGHTS_0=[1, 0, 0, 0],
                    )
                    for name in values:
                        values[name].append(row[name])
            for i in range(len(columns) - 1):
                for j in range(ROWS - 1):
                    a, b = start + i * ROWS + j, start + (i + 1) * ROWS + j
                    triangles += [(a, b, a + 1), (b, b + 1, a + 1)]
        changed.update({i: values[name] for name, i in head['attributes'].items()})
        changed[head['indices']] = [[int(i)] for t in triangles for i in t]
        mesh['name'] += '_parted'
    model.write(path, changed)
    print(path, [(int(a), int(b), round(float(y), 3)) for a, b, y, _ in places])
