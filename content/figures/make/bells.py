#!/usr/bin/env python3
"""Opens the wide cuffs of the striped dress. Their linings were turned, and closed them around the hands.

    bells.py ../models/cos00400002_normal.glb
"""
import sys
from round import GROWTH, Model, Part, add, unit

CUFFS = (316, 798)  # the first points of both rims; the sleeve has a ring of points before, and the lining one behind
POINTS = 10  # of a ring; the first two are the same place
DEPTH, WIDTH = .05, .2  # how far the lining goes in, and how wide it is there: it ends within the arm
SHADE = [.5, .5, .5, 1]


def open_cuff(v, rim):
    at = v['POSITION']

    def centre(first):
        return [sum(c) / (POINTS - 1) for c in zip(*at[first + 1:first + POINTS])]
    end = centre(rim)
    inwards = unit(add(centre(rim - POINTS), end, -1))
    for i in range(rim, rim + POINTS):
        aside = add(at[i], end, -1)
        at[i + POINTS] = add(add(end, inwards, DEPTH), aside, WIDTH)
        v['NORMAL'][i] = unit(add(unit(aside), inwards, -.3))
        v['NORMAL'][i + POINTS] = unit([-a - .5 * b for a, b in zip(unit(aside), inwards)])
        v['COLOR_0'][i + POINTS] = SHADE


for path in sys.argv[1:]:
    model = Model(path)
    bones = [model.gltf['nodes'][i]['name'] for i in model.gltf['skins'][0]['joints']]
    near, far = (mesh['primitives'][0] for mesh in model.gltf['meshes'])
    values = {name: model.read(i) for name, i in far['attributes'].items()}
    for rim in CUFFS:
        open_cuff(values, rim)
    changed = {i: [list(row) for row in values[name]] for name, i in far['attributes'].items()}
    indices = [int(row[0]) for row in model.read(far['indices'])]
    part = Part(values, [tuple(indices[i:i + 3]) for i in range(0, len(indices), 3)], bones)
    part.close_cuffs()
    for growth in GROWTH:
        part.split(growth)
    changed.update({i: values[name] for name, i in near['attributes'].items()})
    changed[near['indices']] = [[i] for t in part.triangles for i in t]
    model.write(path, changed)
    print(path, len(part.triangles), 'triangles')
