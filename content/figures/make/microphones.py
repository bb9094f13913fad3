#!/usr/bin/env python3
"""Makes a headset and a microphone on a stand, in the colours of the one for a hand.

    microphones.py ../models/acc10000001.glb
"""
import math, os, sys

paths, sys.argv[1:] = sys.argv[1:], []
from round import Model, add, cross, unit

WHITE, GOLD, DARK, GREY = (((i + 0.5) / 8, 0.5) for i in (1, 2, 3, 5))  # places in the picture
HEAD = (0, 1.225, -0.012)  # the joint that carries the headset
# from the ear to the corner of the mouth: angle from the front to her left, height, distance from the middle of the
# head
BOOM = (
    (104, 1.336, 0.103),
    (92, 1.326, 0.107),
    (82, 1.306, 0.108),
    (72, 1.287, 0.1045),
    (60, 1.272, 0.1045),
    (49, 1.264, 0.1075),
    (41, 1.261, 0.1095),
)
SIDES = 8


class Shape:
    def __init__(self):
        self.rows = {'POSITION': [], 'NORMAL': [], 'TEXCOORD_0': [], 'COLOR_0': []}
        self.triangles = []

    def tube(self, path, radii, colour):
        """A skin around a path. Radius 0 closes it."""
        start = len(self.rows['POSITION'])
        for i, (place, radius) in enumerate(zip(path, radii)):
            way = unit(add(path[min(i + 1, len(path) - 1)], path[max(i - 1, 0)], -1))
            aside = unit(cross((0, 0, 1) if abs(way[2]) < 0.9 else (1, 0, 0), way))
            up = cross(way, aside)
            lean = (radii[max(i - 1, 0)] - radii[min(i + 1, len(path) - 1)]) / max(
                math.dist(path[max(i - 1, 0)], path[min(i + 1, len(path) - 1)]), 1e-6
            )
            for k in range(SIDES):
                a = 2 * math.pi * k / SIDES
                out = add([math.cos(a) * x for x in aside], up, math.sin(a))
                self.rows['POSITION'].append(add(place, out, radius))
                self.rows['NORMAL'].append(unit(add(out, way, lean)))
                self.rows['TEXCOORD_0'].append(list(colour))
                self.rows['COLOR_0'].append([1, 1, 1, 1])
        for i in range(len(path) - 1):
            for k in range(SIDES):
                a, b = start + i * SIDES + k, start + i * SIDES + (k + 1) % SIDES
                self.triangles += [(a, b, a + SIDES), (b, b + SIDES, a + SIDES)]

    def ball(self, centre, radius, way, colour):
        steps = [math.pi * i / 6 for i in range(7)]
        self.tube(
            [add(centre, way, -radius * math.cos(s)) for s in steps], [radius * math.sin(s) for s in steps], colour
        )


def headset():
    shape = Shape()
    path = [add((math.sin(math.radians(a)) * r, y, math.cos(math.radians(a)) * r), HEAD, -1) for a, y, r in BOOM]
    shape.tube(path, [0.0034, 0.0034, 0.0028] + [0.0023] * (len(path) - 3), DARK)
    shape.ball(path[-1], 0.0064, unit(add(path[-1], path[-2], -1)), DARK)
    shape.ball(path[1], 0.0105, unit((1, 0, 0)), GOLD)
    return shape, {}


def stand():
    """It stands on the floor before her. Hands reach for the joint md_mic."""
    shape, foot, grip, top = Shape(), (0, 0, 0.24), (0, 1.16, 0.24), (0, 1.235, 0.165)
    shape.tube(
        [foot, add(foot, (0, 0.002, 0)), add(foot, (0, 0.016, 0)), add(foot, (0, 0.022, 0))],
        [0.135, 0.135, 0.125, 0],
        DARK,
    )
    shape.tube([foot, add(foot, (0, 0.62, 0))], [0.010, 0.010], GREY)
    shape.tube(
        [add(foot, (0, 0.60, 0)), add(foot, (0, 0.61, 0)), add(foot, (0, 0.65, 0)), add(foot, (0, 0.66, 0))],
        [0.007, 0.015, 0.015, 0.007],
        GOLD,
    )
    shape.tube([add(foot, (0, 0.65, 0)), grip], [0.007, 0.007], GREY)
    way = unit(add(top, grip, -1))
    shape.tube([add(grip, way, -0.06), add(grip, way, -0.055), top], [0, 0.011, 0.016], WHITE)
    shape.tube([top, add(top, way, 0.008)], [0.020, 0.020], GOLD)
    shape.ball(add(top, way, 0.026), 0.024, way, GREY)
    return shape, {'md_mic': grip}


for path in paths:
    for number, make in ((10000002, stand), (10000003, headset)):
        model = Model(path)
        gltf, (shape, joints) = model.gltf, make()
        gltf['nodes'] = [{'name': f'md_acc{number}', 'mesh': 0, 'children': list(range(1, len(joints) + 1))}]
        gltf['nodes'] += [{'name': name, 'translation': list(place)} for name, place in joints.items()]
        if not joints:
            del gltf['nodes'][0]['children']
        gltf['meshes'] = gltf['meshes'][:1]
        gltf['meshes'][0]['name'] = f'md_acc{number}'
        primitive = gltf['meshes'][0]['primitives'][0]
        changed = {index: shape.rows[name] for name, index in primitive['attributes'].items()}
        changed[primitive['indices']] = [[i] for t in shape.triangles for i in t]
        used = sorted(changed)
        gltf['accessors'] = [gltf['accessors'][i] for i in used]
        primitive['attributes'] = {n: used.index(i) for n, i in primitive['attributes'].items()}
        primitive['indices'] = used.index(primitive['indices'])
        out = os.path.join(os.path.dirname(path), f'acc{number}.glb')
        model.write(out, {used.index(i): rows for i, rows in changed.items()})
        print(out, len(shape.triangles), 'triangles')
