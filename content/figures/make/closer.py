#!/usr/bin/env python3
"""Lets standing dancers walk to other places, where they stay, in four small steps. For each dancer from the left, say
how far she goes to her left and forwards:

    closer.py 004 91.3 93.4  .27,.22 .14,.05 0,0 -.14,.10 -.26,.34

Each call walks again. (numpy, scipy)
"""
import os, sys

import numpy as np

from apart import RATE, SIZES, Dancer
from legs import Legs, apply, smooth
from separate import write

MOTIONS = os.path.dirname(os.path.abspath(__file__)) + '/../motions'
HIGH = 0.045  # metres


def walk(dancer, start, end, way):
    times = np.arange(int(dancer.length * RATE) + 1) / RATE
    u = (times - start) / (end - start)
    hips = smooth(u * 0.9 + 0.05)[:, None] * way
    node = dancer.names['Hips']
    dancer.pose(times, ['Hips'])
    dancer.change(node, u > 0, dancer.places[node] + hips, 'translation')
    first = 0 if way[0] > 0 else 1  # the foot on whose side she goes
    moves = []
    for side in (0, 1):
        begins = (0, 0.5) if side == first else (0.25, 0.75)
        parts = [np.clip((u - b) / 0.25, 0, 1) for b in begins]
        share = 0.55 * smooth(parts[0]) + 0.45 * smooth(parts[1])
        lift = sum(np.sin(np.pi * p) ** 2 for p in parts) * HIGH
        still = np.zeros(len(times))
        moves.append((share[:, None] * way - hips + lift[:, None] * (0, 1, 0), still, still))
    apply(dancer, moves, [np.arange(len(times))] * 2)


if __name__ == '__main__':
    dance, start, end, *ways = sys.argv[1:]
    for place, way in enumerate(ways, 1):
        x, z = (float(v) for v in way.split(','))
        if x or z:
            path = f'{MOTIONS}/dance{dance}_{place}.glb'
            dancer = Dancer(path, SIZES[place - 1])
            walk(dancer, float(start), float(end), np.array((x, 0, z)))
            write(path, dancer.gltf, [dancer.motion], dancer.binary)
