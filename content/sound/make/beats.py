"""Reads the beats of a song from ../NAME.json, with all that follows from what stands there. ../README.md explains it."""
import json
import sys
from pathlib import Path

SOUND = Path(__file__).resolve().parent.parent


def read(name):
    text = (SOUND / f'{name}.json').read_text('utf8')
    try:
        return complete({'name': name, 'beats_per_bar': 4, 'melody': []} | json.loads(text))
    except KeyError as error:
        sys.exit(f'sound/{name}.json does not tell {error}')
    except ValueError as error:
        sys.exit(f'sound/{name}.json: {error}')


def complete(song):
    song['title'], song['length']  # whoever reads the beats needs them, too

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
