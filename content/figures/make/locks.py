#!/usr/bin/env python3
"""Rounds the outlines of hair a second time, where near cameras would still see corners: crown, tails and their ties.

    locks.py ../models/chr001_1_head.glb ...

Only long edges on the outside are split. A head that has been rounded already does not change.
"""
import math, sys

paths, sys.argv[1:] = sys.argv[1:], []
from round import Model, Part, add, dot, unit

MIDDLE = (0, 1.36, -0.012)  # of the head
BEND, LONG = 0.0008, 0.02  # metres: from an edge to its curve, and the length of an edge, from which on it is split


class Hair(Part):
    def kind(self, i):
        u, v = self.values['TEXCOORD_0'][i]  # the upper half of the picture is hair, below it on the left the face
        if v > 0.5:
            return 'tie' if u > 0.62 else 'skin'
        bones = zip(self.values['JOINTS_0'][i], self.values['WEIGHTS_0'][i])
        return 'tail' if any(w > 0.2 and 'Tail' in self.bones[int(b)] for b, w in bones) else 'cap'

    def curve(self, i, j, ways):
        place, distance = super().curve(i, j, ways)
        kind, length = self.kind(i), math.dist(self.values['POSITION'][i], self.values['POSITION'][j])
        is_inside = dot(unit(add(place, MIDDLE, -1)), unit(add(ways[i], ways[j]))) < 0.35
        if kind != self.kind(j) or kind == 'skin' or (kind == 'cap' and is_inside) or (kind != 'tie' and length < LONG):
            distance = 0
        return place, distance

    def limit(self, ways, growth):
        return BEND


for path in paths:
    model = Model(path)
    gltf = model.gltf
    mesh = gltf['meshes'][0]
    if mesh.get('extras') == 'round locks':
        continue
    mesh['extras'] = 'round locks'
    head = next(p for p in mesh['primitives'] if gltf['materials'][p['material']]['name'] == 'head')
    values = {name: model.read(i) for name, i in head['attributes'].items()}
    indices = [r[0] for r in model.read(head['indices'])]
    bones = [gltf['nodes'][i]['name'] for i in gltf['skins'][0]['joints']]
    hair = Hair(values, list(zip(*[iter(indices)] * 3)), bones)
    hair.split(1)
    changed = {i: values[name] for name, i in head['attributes'].items()}
    changed[head['indices']] = [[i] for t in hair.triangles for i in t]
    model.write(path, changed)
    print(path, len(indices) // 3, '->', len(hair.triangles), 'triangles')
