"""The boosters."""
from brush import *
from pieces import BOX
from ui import icon, plus


def sparks(a, *places):
    for x, y, r in places:
        a.fill(star_path(x, y, r, r * 0.26, 4, 1), "#fff7c0")


def more_moves(a):
    a.solid(ellipse_path(60, 60, 50), "#2ea5f0", edge=5, rim=9)
    a.line(ellipse_path(60, 60, 37), light("#2ea5f0", 0.6), 3, 0.7)
    for turn in (0, 180):
        a.open(turn, about=(60, 60))
        shaft = "M34 48H66"
        head = round_path([(64, 32), (90, 48), (64, 64)], 4)
        for paint, width in (("#174f86", 19), (WHITE, 10)):
            a.line(shaft, paint, width)
            a.line(head, paint, width - 9 if paint != WHITE else 1)
        a.fill(head, WHITE)
        a.close()
    a.shine(38, 27, 13, 6, -35)
    a.solid(ellipse_path(98, 98, 25), "#57c930", edge=5, rim=5)
    icon(a, plus, 98, 98, 1.1)


def scooper(a):
    """The booster that removes a single piece."""
    a.open(38, (-5, 7), 0.88, (64, 64))
    a.solid(box_path(53, 62, 22, 66, 11), "#ff5f8f", edge=5, rim=6)
    a.solid(box_path(56, 50, 16, 22, 5), "#b9c8da", edge=4.5, rim=4)
    a.solid(ellipse_path(64, 24, 33, 31), "#dbe6f2", edge=5, rim=8, paint=a.down("#ffffff", "#aebfd4"))
    a.solid("M33 18C36 -14 92 -14 95 18C88 30 80 22 73 30C66 38 58 24 50 30C43 34 36 28 33 18Z", "#8fe3cf", edge=4.5, rim=7)
    a.shine(50, 3, 10, 5, -25)
    a.close()
    sparks(a, (26, 30, 15), (42, 60, 9), (112, 76, 12))


def rocket(a, turn):
    """An ice lolly, the booster that clears a whole line."""
    a.open(turn, about=(64, 64))
    a.solid(round_path([(28, 42), (6, 26), (12, 64), (6, 102), (28, 86)], 6), "#ff8a14", edge=5, rim=5)
    body = "M22 46C22 40 26 38 32 38H78C102 38 118 54 122 64C118 74 102 90 78 90H32C26 90 22 88 22 82Z"

    def stripes():
        for x, colour in ((18, RED), (46, "#fff6e3"), (72, "#35a8f0")):
            a.fill(box_path(x, 30, 80, 70, 0), colour)

    a.solid(body, "#f5324f", edge=5, rim=8, inside=stripes)
    a.line("M40 54H88M40 74H88", WHITE, 5, 0.55)
    a.close()
    sparks(a, (24, 22, 11), (106, 104, 11))


def write():
    for name, draw in (
        ("plus-moves", more_moves),
        ("tile-pop", scooper),
        ("line-horizontal", lambda a: rocket(a, 0)),
        ("line-vertical", lambda a: rocket(a, -90)),
    ):
        a = Art((64, 64), BOX)
        draw(a)
        a.save("powerups/booster-" + name)
