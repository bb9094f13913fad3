"""What the game shows of notes before and while they are hit, at its usual size and speed."""
import math
import os
import re

from chart import FLICK, HERE, LONG, RATE, RUSH, TRACE, far


def in_game(file, what):
    """A number that stands in the game's code."""
    with open(os.path.join(HERE, '../../../game', file), encoding='utf-8') as f:
        return float(re.search(re.escape(what) + r'([0-9.]+)', f.read())[1])


PICTURES, SPEEDS = 'live/notes/picture/note_pictures.cpp', 'data/player/settings/setting_utility.cpp'
HEAD, SMALL = math.ceil(in_game(PICTURES, 'kRim = ')), 33  # radii: a head, and one that is coming up
GAUGE, PATH = 80, 27  # of what runs out round a hold; half the width of a path
ARROWS, ARROW = (75, 97, 117), 19  # so far before the middle of a flick, and their radius
COMES_UP = in_game(PICTURES, 'kGrowTime = ') / RATE  # seconds as a small one
NOTICE = in_game(
    PICTURES, 'kNoticeTime = '
)  # and so many until its ring comes, which closes the faster the higher the speed


def time_seen(speed):
    return COMES_UP + NOTICE + (120 - speed) / RATE


USUAL, EXPERT = in_game(SPEEDS, 'default: return '), in_game(SPEEDS, 'case DifficultyType::Expert: return ')
SEEN = {
    1: time_seen(USUAL),
    2: time_seen(USUAL),
    3: time_seen(USUAL),
    4: time_seen(EXPERT),
}  # per difficulty, before its time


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
    return max(
        (
            r + s - far(a, b)
            for a, r, begin, end in some
            for b, s, since, until in others
            if begin < until and since < end
        ),
        default=0,
    )
