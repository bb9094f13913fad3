"""Hands that leave the dance for a moment: one holds the microphone on its stand, or lies on a neighbour's shoulder.

    ARMS
     70   15     right  mic
     72   15     right  -          # back into the dance
    120   1234   left   shoulder
"""
from export import event, vector

HANDS, NEIGHBOUR = ('left', 'right'), (1, -1)
SHOULDER, MICROPHONE = (1, 0), 3  # the near shoulder of who stands at this hand; the microphone of her own stand
GRIP = (-0.032, 0.044, 0)  # metres from the pole to the wrist, as the hand sees it
SOFTLY, NATURAL = 0.45, 3  # seconds; her elbow hangs down


def keys(song):
    out, now = [], {}
    for beat, (who, hand, to) in song.rows('ARMS'):
        side = HANDS.index(hand)
        for position in map(int, who):
            if to != '-':
                now[position, side] = (
                    (position, MICROPHONE) if to == 'mic' else (position + NEIGHBOUR[side], SHOULDER[side])
                )
            target, part = now[position, side]
            if not 1 <= target <= 5:
                raise ValueError(f'nobody stands beside {position}')
            out.append(
                (
                    song.frame(beat),
                    event(
                        'IK',
                        ikOriginCharacter=position,
                        ikOriginType=side,
                        ikTargetCharacter=target,
                        ikTargetType=part,
                        ikFadeState=to == '-',
                        ikFadeTime=SOFTLY,
                        ikIsExecuteChangeModifierType=True,
                        ikModifierType=NATURAL,
                        leftGoalIkLocalPosition=vector(GRIP),
                        rightGoalIkLocalPosition=vector(GRIP),
                    ),
                )
            )
    return out
