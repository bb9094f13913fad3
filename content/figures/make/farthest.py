#!/usr/bin/env python3
"""Gives models a third mesh, for cameras so far away that most triangles of the second one cover a few pixels.

    farthest.py ../models/cos00100001_normal.glb ...

round.py comes first. Points move to a neighbour where that changes shape, pattern, shade and movement least. Hands,
faces and mouths stay as they are.
"""
import heapq, math, sys

from round import KEEP, Model, add, cross, dot, unit

MOST = 0.006  # metres by which anything may be off
PATTERN = 3  # how much more a shift of the pattern counts than one of the surface
SHADE, BEND = 0.03, 0.03  # metres that count as much as all of a shade or of a bone's pull
EDGE = 4  # how much more the outline of an open part counts


class Quadric:
    """The mean squared distance from planes through triangles, in any number of dimensions."""

    def __init__(self, size):
        self.a, self.b, self.c, self.weight = [[0] * size for _ in range(size)], [0] * size, 0, 0

    def add_plane(self, p, q, r, weight):
        def away(v, *ways):
            for way in ways:
                v = add(v, way, -dot(v, way))
            return v

        ways = []
        for v in (q, r):
            v = away(add(v, p, -1), *ways)
            length = math.sqrt(dot(v, v))
            if length < 1e-9:
                return
            ways.append([x / length for x in v])
        self.add_flat(p, ways, weight)

    def add_flat(self, p, ways, weight):
        rest = p
        for way in ways:
            rest = add(rest, way, -dot(p, way))
        for i, row in enumerate(self.a):
            for j in range(len(row)):
                row[j] += weight * ((i == j) - sum(w[i] * w[j] for w in ways))
            self.b[i] -= weight * rest[i]
        self.c += weight * dot(rest, rest)
        self.weight += weight

    def take(self, other):
        for row, its in zip(self.a, other.a):
            for i, x in enumerate(its):
                row[i] += x
        self.b, self.c, self.weight = add(self.b, other.b), self.c + other.c, self.weight + other.weight

    def at(self, v):
        return max(0, dot(v, [dot(row, v) for row in self.a]) + 2 * dot(self.b, v) + self.c) / (self.weight or 1)


def simplify(values, triangles, names):
    """Corners at one place are a point. It moves as a whole, and each of its corners takes the values of one there."""
    places, uvs = values['POSITION'], values['TEXCOORD_0']
    numbers, points = {}, []
    for p in places:
        points.append(numbers.setdefault(tuple(round(x, 5) for x in p), len(numbers)))

    def area(a, b, c):
        n = cross(add(b, a, -1), add(c, a, -1))
        return math.sqrt(dot(n, n)) / 2

    flat = [[*uv, 0] for uv in uvs]
    scale = math.sqrt(
        sum(area(*(places[i] for i in t)) for t in triangles)
        / (sum(area(*(flat[i] for i in t)) for t in triangles) or 1)
    )
    shades = values.get('COLOR_0', [[1]] * len(places))
    rows = [[*p, *(PATTERN * scale * x for x in uv), SHADE * shade[0]] for p, uv, shade in zip(places, uvs, shades)]
    bones = [{}] * len(places)
    if 'JOINTS_0' in values:
        bones = [{b: w for b, w in zip(*two) if w} for two in zip(values['JOINTS_0'], values['WEIGHTS_0'])]
    kept = {p for p, its in zip(points, bones) if any('Hand' in names[int(b)] for b in its)}
    costs = [Quadric(len(rows[0])) for _ in places]
    around = [set() for _ in numbers]
    sides = {}
    triangles = dict(enumerate(triangles))
    for number, t in triangles.items():
        size = area(*(places[i] for i in t))
        for k, i in enumerate(t):
            around[points[i]].add(number)
            costs[i].add_plane(rows[i], rows[t[k - 2]], rows[t[k - 1]], size)
            sides.setdefault((min(points[i], points[t[k - 2]]), max(points[i], points[t[k - 2]])), []).append(
                (i, t[k - 2])
            )
    for its in sides.values():
        if len(its) == 1:
            i, j = its[0]
            way = add(rows[j], rows[i], -1)
            length = math.sqrt(dot(way, way))
            if length > 1e-9:
                for k in (i, j):
                    costs[k].add_flat(rows[i], [[x / length for x in way]], EDGE * length * length)

    def plan(p, q):
        """Where each corner of p would go, and what that costs; none where it would tear or turn a triangle."""
        goes = {}
        for number in around[p]:
            t = triangles[number]
            ends = [i for i in t if points[i] == q]
            if ends:
                goes[next(i for i in t if points[i] == p)] = ends[0]
        cost = 0
        for number in around[p]:
            t = triangles[number]
            i = next(i for i in t if points[i] == p)
            if i not in goes:
                return None
            if any(points[k] == q for k in t):
                continue
            k = t.index(i)
            a, b, c = (places[t[(k + n) % 3]] for n in range(3))
            old = cross(add(b, a, -1), add(c, a, -1))
            a = places[goes[i]]
            new = cross(add(b, a, -1), add(c, a, -1))
            if dot(old, new) < 0.3 * math.sqrt(dot(old, old) * dot(new, new)) or dot(new, new) < 1e-16:
                return None
        for i, j in goes.items():
            bent = sum(abs(bones[i].get(b, 0) - bones[j].get(b, 0)) for b in {*bones[i], *bones[j]}) / 2
            cost = max(cost, costs[i].at(rows[j]) + (BEND * bent) ** 2)
        return cost, goes

    queue, stamps = [], [0] * len(numbers)

    def offer(p):
        best = None
        for q in {points[i] for n in around[p] for i in triangles[n]} - {p}:
            found = plan(p, q)
            if found and (best is None or found[0] < best[0]):
                best = found[0], q
        if best:
            heapq.heappush(queue, (*best, p, stamps[p]))

    for p in range(len(numbers)):
        if p not in kept:
            offer(p)
    while queue:
        cost, q, p, stamp = heapq.heappop(queue)
        if cost > MOST * MOST:
            break
        if stamp != stamps[p] or not around[p]:
            continue
        found = plan(p, q)
        if not found:
            continue
        for i, j in found[1].items():
            costs[j].take(costs[i])
        for number in list(around[p]):
            t = triangles[number]
            if any(points[i] == q for i in t):
                for i in t:
                    around[points[i]].discard(number)
                del triangles[number]
            else:
                triangles[number] = tuple(found[1].get(i, i) for i in t)
                around[q].add(number)
        around[p] = set()
        for near in {points[i] for n in around[q] for i in triangles[n]}:
            stamps[near] += 1
            if near not in kept:
                offer(near)
    return list(triangles.values())


def from_outside(values, triangles):
    """Hair before the face, a skirt before legs: then the renderer skips most of what they cover."""

    def stands_out(t):
        a, b, c = (values['POSITION'][i] for i in t)
        n = unit(cross(add(b, a, -1), add(c, a, -1)))
        middle = [sum(x) / 3 for x in zip(a, b, c)]
        return n[0] * middle[0] + n[2] * middle[2]

    steps = 8  # neighbours stay together, as their corners are only computed once then
    ranks = {t: k * steps // len(triangles) for k, t in enumerate(sorted(triangles, key=stands_out, reverse=True))}
    return sorted(triangles, key=ranks.get)


for path in sys.argv[1:] if __name__ == '__main__' else []:
    model = Model(path)
    nodes, accessors = model.gltf['nodes'], model.gltf['accessors']
    if any(n['name'] == 'farthest' for n in nodes):
        print(path, 'has it already')
        continue
    bones = [nodes[i]['name'] for i in model.gltf.get('skins', [{'joints': []}])[0]['joints']]
    changed, before, after = {}, 0, 0
    for number, far in [(i, n) for i, n in enumerate(nodes) if n['name'] == 'far']:
        mesh = model.gltf['meshes'][far['mesh']]
        above = next(n for n in nodes if number in n.get('children', []))
        above['children'].append(len(nodes))
        nodes.append(dict(far, name='farthest', mesh=len(model.gltf['meshes'])))
        primitives = [dict(p, attributes=dict(p['attributes'])) for p in mesh['primitives']]
        model.gltf['meshes'].append({'name': mesh['name'] + 'thest', 'primitives': primitives})
        for primitive in primitives:
            if model.gltf['materials'][primitive['material']]['name'].startswith(KEEP):
                continue
            indices = [r[0] for r in model.read(primitive['indices'])]
            values = {n: model.read(i) for n, i in primitive['attributes'].items()}
            triangles = [tuple(indices[i : i + 3]) for i in range(0, len(indices), 3)]
            triangles = from_outside(values, simplify(values, triangles, bones))
            before, after = before + len(indices) // 3, after + len(triangles)
            used = sorted({i for t in triangles for i in t})
            places = {i: k for k, i in enumerate(used)}
            new = {n: [rows[i] for i in used] for n, rows in values.items()}
            new['indices'] = [[places[i]] for t in triangles for i in t]
            for name, index in [*primitive['attributes'].items(), ('indices', primitive['indices'])]:
                changed[len(accessors)] = new[name]
                (primitive if name == 'indices' else primitive['attributes'])[name] = len(accessors)
                accessors.append(dict(accessors[index]))
    model.write(path, changed)
    print(path, before, '->', after, 'triangles')
