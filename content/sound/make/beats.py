"""Reads the beats of a song from ../NAME.json, with all that follows from what stands there. ../README.md explains it."""
import json
from pathlib import Path

SOUND = Path(__file__).resolve().parent.parent


def read(name):
    song = {'name': name, 'beats_per_bar': 4, 'melody': []} | json.loads((SOUND / f'{name}.json').read_text('utf8'))

    def second(beat):
        return round(song['first_beat'] + beat * 60 / song['bpm'], 6)

    beat = 0
    for section in song['sections']:
        section.setdefault('beat', beat)
        beat = section['beat'] + section['bars'] * song['beats_per_bar']
        section.setdefault('time', second(section['beat']))
        section.setdefault('end', second(beat))
    song.setdefault('last_beat', second(beat))
    for note in song['melody']:
        note.setdefault('time', second(note['beat']))
        note.setdefault('velocity', 0.8)
    return song
