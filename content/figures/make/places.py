#!/usr/bin/env python3
"""Lets dancers stand farther from the middle, or nearer, so that nobody hides behind others:

    places.py .45 ../motions/dance006_1.glb ../motions/dance006_5.glb      # metres
    stands.py 006 1 5                                                      # a stand belongs to its place

(numpy)
"""
import sys

import numpy as np

from separate import read, write

for path in sys.argv[2:]:
    gltf, binary = read(path)
    hips = next(i for i, node in enumerate(gltf['nodes']) if node['name'] == 'Hips')
    motion = gltf['animations'][0]
    sampler = next(
        motion['samplers'][c['sampler']]
        for c in motion['channels']
        if c['target'] == {'node': hips, 'path': 'translation'}
    )
    accessor = gltf['accessors'][sampler['output']]
    start = gltf['bufferViews'][accessor['bufferView']].get('byteOffset', 0) + accessor.get('byteOffset', 0)
    binary = bytearray(binary)
    way = np.frombuffer(binary, '<f4', accessor['count'] * 3, start).reshape(-1, 3)
    way[:, 0] += float(sys.argv[1]) * np.sign(way[:, 0].mean())
    write(path, gltf, gltf['animations'], bytes(binary))
