"""Skirts of dresses that open like bells, as if over petticoats. Those of uniforms stay as they are:

    SKIRTS
    192   12345  wide
    256   12345  usual
"""
from export import event

THIGHS = 'Left_Up_Leg', 'Right_Up_Leg'
RADIUS = {'usual': 0.08, 'wide': 0.105}  # metres; the first one stands in ../../figures/swing
SLOWLY = 1.2  # seconds


def keys(song):
    return [
        (
            song.frame(beat),
            event(
                'SkirtCollision',
                collisionTargetId=int(position),
                collisionExecuteType=1,
                collisonPartsName=thigh,
                collisionRadius=RADIUS[width],
                collisionDuration=SLOWLY,
            ),
        )
        for beat, (who, width) in song.rows('SKIRTS')
        for position in who
        for thigh in THIGHS
    ]
