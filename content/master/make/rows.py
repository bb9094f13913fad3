#!/usr/bin/python3 -B
"""Writes the rows that something new needs, like those of what is there:

    rows.py song 7 ferris 6              song 7 with the sound ferris, like song 6
    rows.py card 10901 10501             card 10901, with a story if 10501 has one
    rows.py costume 100003 100001        costume 100003
    rows.py festival 2030-01-10 7 1 2    the next festival: from that day on, with song 7 and the event stories 1 and 2
    rows.py festival 2027-02-10 7        the festival that begins on that day gets song 7

A festival lasts as long as the last one. What shall be different is changed in the tables afterwards.
"""
import csv
import re
import sys
from datetime import datetime, timezone
from pathlib import Path

MASTER = Path(__file__).parent.parent
SAME = MASTER.parent / 'same_files.tsv'
FIRST = 17000001  # the first festival; each has a number higher by 10
BEGIN = 4  # the hour of the clock in the tables at which a festival begins
added, changed = [], []  # (file, lines), written when all of them are known; `changed` has whole files


class Table:
    def __init__(self, name):
        self.path = MASTER / f'master_{name}.tsv'
        with open(self.path, encoding='utf8', newline='') as file:
            self.rows = list(csv.DictReader(file, delimiter='\t', quoting=csv.QUOTE_NONE))

    def find(self, column, value):
        found = [row for row in self.rows if row[column] == str(value)]
        return found or sys.exit(f'{self.path.name} has no row with {column} {value}')

    def add(self, rows):
        added.append((self.path, ['\t'.join(map(str, row.values())) + '\n' for row in rows]))

    def write(self):
        changed.append(
            (self.path, ['\t'.join(map(str, row)) + '\n' for row in (self.rows[0], *map(dict.values, self.rows))])
        )


def copy(table, column, value, change):
    """Adds the rows with this value once more. change(row) gives the cells that differ."""
    table = Table(table)
    table.add([row | change(row) for row in table.find(column, value)])


def copy_song(old, new, music, play, target=lambda row: {}):
    """The rows of a song, which has a chart for each difficulty. The id of a chart ends with the number of its song."""
    copy('music', 'music_id', old, lambda row: music(row) | {'music_id': new, 'sort_num': new})
    for pattern in 'music_reward_pattern', 'campaign_reward_pattern':
        copy(pattern, 'music_id', old, lambda row: {'music_id': new})
    for chart in Table('live_play').find('music_id', old):
        number = chart['live_play_id']
        if chart['music_score_resource'] == 'tutorial':
            continue
        other = f'{number[:4]}{new:04}'
        copy('live_play', 'live_play_id', number, lambda row: play(row) | {'live_play_id': other, 'music_id': new})
        copy('live_play_target', 'live_play_id', number, lambda row: target(row) | {'live_play_id': other})
        copy('reward_normal_table', 'liveplay_id', number, lambda row: {'liveplay_id': other})


def must_be_new(table, number):
    if any(row[f'{table}_id'] == str(number) for row in Table(table).rows):
        sys.exit(f'master_{table}.tsv has a row {number} already')


def song(new, name, old):
    must_be_new('music', new)

    def music(row):
        texts = {k: v.replace(f'WRD5{old:05}', f'WRD5{new:05}') for k, v in row.items()}
        return texts | {'music_resource': name, 'dance_resource': new}

    def play(row):
        return {'music_score_resource': f'{name}_{row["music_score_resource"].rsplit("_", 1)[1]}'}

    copy_song(old, new, music, play)


def card(new, old):
    must_be_new('card', new)
    hasStory = any(row['character_story_id'] == str(old) for row in Table('character_story').rows)
    own = {'card_id': new, 'mb_card_name_id': f'WRD450{new}', 'card_story_id': new * hasStory, 'after_evolve_id': 0}
    copy('card', 'card_id', old, lambda row: own)
    if not hasStory:
        return
    texts = {f'mb_{part}_id': f'WRD57{new}{i}' for i, part in enumerate(('title', 'summary', 'unlock_text'))}
    conditions = Table('story_unlock_condition')
    unlock = 1 + max(int(row['unlock_id']) for row in conditions.rows)
    conditions.add([dict.fromkeys(conditions.rows[0], 0) | {'unlock_id': unlock, 'unlock_type': 4, 'target_id1': new}])
    story = texts | {'character_story_id': new, 'target_id': new, 'target_argument': unlock}
    copy('character_story', 'character_story_id', old, lambda row: story)


def costume(new, old):
    must_be_new('costume', new)
    texts = {
        f'mb_costume_{part}_id': f'WRD42{new // 100000:03}{new % 100:02}{i}' for i, part in enumerate(('name', 'text'))
    }
    copy('costume', 'costume_id', old, lambda row: texts | {'costume_id': new})
    copy('voice_costume', 'costume_id', old, lambda row: {'costume_id': new})


def of_song(number):
    """What a festival takes from this song: functions of its rows in music, live_play and live_play_target."""
    own = Table('music').find('music_id', number)[0]
    charts = {row['difficulty']: row for row in Table('live_play').find('music_id', number)}
    targets = {row['live_play_id']: row for row in Table('live_play_target').rows}

    def music(row):
        same = 'music_resource', 'dance_resource', 'attribute', 'music_type'
        return {k: v for k, v in own.items() if k.startswith('mb_') or k in same}

    def play(row):
        same = 'stage_id', 'music_score_resource', 'view_difficulty'
        return {k: charts[row['difficulty']][k] for k in same}

    def target(row):
        return targets[charts[row['live_play_id'][3]]['live_play_id']] | {'live_play_id': row['live_play_id']}

    return music, play, target


def change_festival(event, its_song):
    number = 1001 + (event - FIRST) // 10
    music, play, target = of_song(its_song)
    plays = {row['live_play_id'] for row in Table('live_play').find('music_id', number)}
    for name, key, values, change in (
        ('music', 'music_id', {str(number)}, music),
        ('live_play', 'music_id', {str(number)}, play),
        ('live_play_target', 'live_play_id', plays, target),
    ):
        table = Table(name)
        for row in table.rows:
            if row[key] in values:
                row |= change(row)
        table.write()
    pictures = re.sub(
        rf'^((jacket|musictitle)/\t{number:08}\t).*', rf'\g<1>{int(its_song):08}', SAME.read_text('utf8'), flags=re.M
    )
    changed.append((SAME, [pictures]))


def festival(day, its_song, *stories):
    start = int(datetime.fromisoformat(day).replace(hour=BEGIN, tzinfo=timezone.utc).timestamp())
    festivals = Table('marathon_config').rows
    there = next((int(row['event_id']) for row in festivals if int(row['start_time']) == start), None)
    if there and not stories:
        return change_festival(there, its_song)
    before = max(festivals, key=lambda row: int(row['event_id']))
    if start < int(before['result_end_time']):
        sys.exit(
            f'The last festival is there until {datetime.fromtimestamp(int(before["result_end_time"]), timezone.utc):%F}'
        )
    last, later = int(before['event_id']), start - int(before['start_time'])
    new, count = last + 10, (last - FIRST) // 10 + 1

    def moved(row):
        steps = {'mission_event_id': 100, 'login_bonus_event_id': 100, 'login_bonus_event_group': 1}
        out = {k: int(row[k]) + step for k, step in steps.items() if k in row}
        out |= {k: int(v) + later for k, v in row.items() if k.endswith('_time')}
        return out | {k: new for k, v in row.items() if v == str(last)}

    for table in ('config', 'rule', 'point_reward', 'point_ranking', 'live_reward'):
        copy(f'marathon_{table}', 'event_id', last, moved)
    for table in ('item', 'mission_event'):
        copy(table, 'event_id', last, moved)
    copy('login_bonus_event', 'login_bonus_event_group', count, moved)
    told = Table('event_story')
    told.add([told.find('event_story_id', story)[-1] | {'event_id': new} for story in stories])

    # The festival's page shows the song whose row comes first. The second one stays the same.
    music, play, target = of_song(its_song)
    copy_song(1000 + count, 1001 + count, lambda row: moved(row) | music(row), play, target)
    copy_song(2000 + count, 2001 + count, moved, lambda row: {})
    same = [('event/', new, '00000001'), ('item/', new, FIRST)]
    for folder in 'jacket/', 'musictitle/':
        same += (folder, f'{1001 + count:08}', f'{int(its_song):08}'), (folder, f'{2001 + count:08}', '00000005')
    added.append((SAME, [f'{folder}\t{key}\t{other}\n' for folder, key, other in same]))


if __name__ == '__main__':
    kind, *words = sys.argv[1:] or sys.exit(__doc__)
    if kind == 'song' and len(words) == 3:
        song(int(words[0]), words[1], int(words[2]))
    elif kind in ('card', 'costume') and len(words) == 2:
        {'card': card, 'costume': costume}[kind](*map(int, words))
    elif kind == 'festival' and len(words) >= 2:
        festival(*words)
    else:
        sys.exit(__doc__)
    for files, mode in (changed, 'w'), (added, 'a'):
        for path, lines in files:
            with open(path, mode, encoding='utf8') as file:
                file.writelines(lines)
