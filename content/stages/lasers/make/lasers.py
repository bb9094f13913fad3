"""Writes the movements of the lasers, and the haze in their light. A second of a clip is a beat of the song.

    python3 lasers.py
"""
import json
import math
import os
import random
import struct
import zlib

HERE = os.path.dirname(os.path.abspath(__file__)) + '/..'


def towards(aside, ahead):
    """The rotation that turns +z upwards, then `aside` and `ahead`, in degrees."""
    x, y, z = math.tan(math.radians(aside)), 1, math.tan(math.radians(ahead))
    n = math.sqrt(x * x + y * y + z * z)
    x, y, z = x / n, y / n, z / n
    q = [-y, x, 0, 1 + z]  # from (0, 0, 1) to (x, y, z)
    n = math.sqrt(sum(c * c for c in q))
    return [round(c / n, 5) for c in q]


def clip(name, beats, bones, angles, keys=4):
    """`angles` gives aside and ahead of a bone at a beat."""
    times = [i / keys for i in range(beats * keys + 1)]
    tracks = [
        {'path': path, 'field': 'rotation', 'times': times, 'values': sum((towards(*angles(i, t)) for t in times), [])}
        for i, path in enumerate(bones)
    ]
    with open(f'{HERE}/{name}.clip.json', 'w') as f:
        json.dump({'length': beats, 'tracks': tracks}, f, separators=(',', ':'))


def wave(t, beats, shift=0):
    return math.sin((t / beats + shift) * 2 * math.pi)


LINES = [f'Lines/LaserBone_{i}' for i in range(10)]


def fan(i, t):
    """Both fans open and close, and lean to the dancers in turn."""
    line, side = i // 2, i % 2 * 2 - 1
    return -side * (14 + 9 * wave(t, 8)) + side * (line - 2) * (7 + 4 * wave(t, 4)), 10


def staff(i, t):
    """Five lines side by side that sway like sticks in an audience."""
    line, side = i // 2, i % 2 * 2 - 1
    return -side * 30 + 8 * wave(t, 4) + side * (line - 2) * 3, 6 + 6 * wave(t, 8, line * 0.06)


def curtain(i, t):
    return (i - 2) * 13 + 5 * wave(t, 8, i * 0.2), 12 + 9 * wave(t, 16, i * 0.17)


clip('fan', 8, LINES, fan)
clip('staff', 8, LINES, staff)
clip('curtain', 16, [f'Sheet/LaserBone_{i}' for i in range(5)], curtain, 2)

size = 128
chance = random.Random(4)
waves = [
    (chance.randint(-o, o), chance.randint(-o, o), chance.uniform(0, 7), 1 / o) for o in range(1, 6) for _ in range(4)
]
turn = 2 * math.pi / size
haze = [
    [sum(a * math.sin((x * column + y * row) * turn + p) for x, y, p, a in waves) for column in range(size)]
    for row in range(size)
]
low, high = min(map(min, haze)), max(map(max, haze))
lines = b''.join(b'\0' + bytes(round(90 + 165 * (v - low) / (high - low)) for v in row) for row in haze)
with open(f'{HERE}/haze.png', 'wb') as f:
    f.write(b'\x89PNG\r\n\x1a\n')
    for kind, data in (
        (b'IHDR', struct.pack('>IIBBBBB', size, size, 8, 0, 0, 0, 0)),
        (b'IDAT', zlib.compress(lines, 9)),
        (b'IEND', b''),
    ):
        f.write(struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data)))
