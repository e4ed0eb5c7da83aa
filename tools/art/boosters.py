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
    a.open(-42, about=(48, 78))
    a.solid(box_path(-3, 67, 35, 22, 11), "#ff5f8f", edge=5, rim=6)
    a.solid(box_path(28, 71, 26, 14, 5), "#b9c8da", edge=4.5, rim=4)
    a.close()
    a.solid("M32 56H120C120 84 100 100 76 100C52 100 32 84 32 56Z", "#dbe6f2", edge=5, rim=7, paint=a.down("#ffffff", "#93a8c4"))
    a.solid(
        "M34 52C32 24 52 6 76 6C100 6 120 24 118 52C124 64 110 70 104 62C100 74 86 74 82 64C76 76 62 74 60 63C52 72 30 68 34 52Z",
        "#ff9ec4",
        edge=5,
        rim=9,
    )
    for x, y, turn, colour in ((60, 40, 30, "#57c930"), (78, 24, -40, "#ffd21f"), (98, 36, 60, "#35a8f0"), (82, 48, -15, "#ffd21f")):
        a.open(turn, about=(x, y))
        a.fill(box_path(x - 7, y - 2.5, 14, 5, 2.5), colour)
        a.close()
    a.shine(54, 24, 11, 6, -45)
    sparks(a, (20, 34, 13), (22, 62, 8), (108, 110, 11))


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
        # Large enough for the popups that present a booster.
        a = Art((96, 96), BOX)
        draw(a)
        a.save("powerups/booster-" + name)
