"""What the game shows of notes before and while they are hit, at its usual size and speed."""
from chart import FLICK, LONG, RATE, RUSH, TRACE, far

HEAD, SMALL = 47, 33          # radii: a head, and one that is coming up
GAUGE, PATH = 80, 27          # of what runs out round a hold; half the width of a path
ARROWS, ARROW = (75, 97, 117), 19  # so far before the middle of a flick, and their radius
SEEN = {1: 59 / RATE, 2: 59 / RATE, 3: 59 / RATE, 4: 49 / RATE}  # per difficulty: a note is there so long before its time,
COMES_UP = 10 / RATE          # at first as a small one


def standing(kind, at, end, level):
    """Discs on the place of a note: radius, from when, until when."""
    seen = at - SEEN[level]
    yield SMALL, seen, seen + COMES_UP
    yield HEAD, seen + COMES_UP, end if kind in (LONG, RUSH) else at
    if kind == LONG:
        yield GAUGE, at, end


def discs(kind, at, end, level, points):
    """All discs of a note, each with its place. A flick has two points, where it stands and where it leads; a trace has
    its whole way."""
    for disc in standing(kind, at, end, level):
        yield points[0], *disc
    whole = at - SEEN[level] + COMES_UP
    if kind == FLICK:
        length = far(*points)
        for way in ARROWS:
            yield tuple(a + (b - a) * way / length for a, b in zip(*points)), ARROW, whole, at
    if kind == TRACE:
        step = (end - at) / (len(points) - 1)
        for index, point in enumerate(points):
            now = at + index * step
            yield point, PATH, whole, now
            yield point, HEAD, now, now + step


def depth(some, others):
    """How far one note lies on another one, while both are still to be hit."""
    return max((r + s - far(a, b) for a, r, begin, end in some for b, s, since, until in others
                if begin < until and since < end), default=0)
