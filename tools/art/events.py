"""Pictures of the live events, for their messages and for the badges on the map."""
from brush import *
from notices import bust, scene, television
from boosters import more_moves
from pieces import piece
from ui import coin, gift, heart, people, play, icon

FOLDER = "LiveOps/Actions/"


def at(a, draw, x, y, scale=1, turn=0, *more):
    """Places a drawing of 128 by 128 units with its centre at x, y."""
    a.open(turn, (x, y))
    a.open(0, (-64 * scale, -64 * scale), scale)
    draw(a, *more)
    a.close()
    a.close()


def percent(a, cx, cy, r, colour="#f5324f"):
    a.solid(star_path(cx, cy, r, r * 0.8, 12, 4), colour, edge=r * 0.09, rim=r * 0.14)
    a.line("M%s %sL%s %s" % (cx - r * 0.28, cy + r * 0.34, cx + r * 0.28, cy - r * 0.34), WHITE, r * 0.16)
    for s in (-1, 1):
        a.line(ellipse_path(cx + s * r * 0.3, cy + s * r * 0.24, r * 0.15), WHITE, r * 0.13)


def basket(a, x, y):
    for i, (dx, dy) in enumerate(((-26, -20), (24, -22), (-2, -34), (-12, -12), (14, -12))):
        at(a, piece, x + dx, y + dy, 0.3, (-12, 14, 4, -6, 8)[i], "red")
    bowl = "M%s %sh96l-12 40c-2 8 -8 10 -14 10h-44c-6 0 -12 -2 -14 -10Z" % (x - 48, y)

    def weave():
        for i in range(7):
            a.line("M%s %sv60" % (x - 42 + i * 14, y), "#a8662c", 2.4, 0.7)
        for i in range(3):
            a.line("M%s %sh110" % (x - 55, y + 12 + i * 13), "#ffe0a8", 2.6, 0.7)

    a.solid(bowl, "#eda64c", edge=3, rim=5, inside=weave)
    a.solid(box_path(x - 54, y - 6, 108, 13, 6), "#f5bb6c", edge=3, rim=3)


def clock(a, cx, cy, r):
    a.solid(ellipse_path(cx, cy, r), "#ff7fa8", edge=r * 0.09, rim=r * 0.12)
    a.solid(ellipse_path(cx, cy, r * 0.76), "#fff6e3", edge=r * 0.06, rim=0)
    for i in range(12):
        a.open(i * 30, (cx, cy))
        a.line("M0 %sV%s" % (-r * 0.64, -r * 0.56), "#c98a4a", r * 0.06)
        a.close()
    a.line("M%s %sV%sM%s %sL%s %s" % (cx, cy, cy - r * 0.5, cx, cy, cx + r * 0.3, cy + r * 0.16), "#7a4226", r * 0.1)
    a.disc(cx, cy, r * 0.09, "#f5324f")


def sale(a):
    bust(a, "seller", 76, 138, 0.92, "happy", "open")
    for x, y, r in ((150, 128, 21), (190, 130, 21), (228, 126, 19), (170, 104, 21), (208, 104, 20), (188, 78, 21)):
        coin(a, x, y, r)
    percent(a, 222, 54, 30)


def present(a):
    bust(a, "bunny", 74, 136, 0.86, "happy", "open", -3)
    at(a, gift, 182, 82, 0.92, 0, "#ff6f9d", "#ffd21f")
    for x, y, c in ((126, 40, BLU), (236, 36, GRN), (146, 18, ORG), (214, 14, PRP)):
        a.open(x * 7 % 90, (x, y))
        a.fill(box_path(-5, -3, 10, 6, 2), c)
        a.close()


def cinema(a):
    bust(a, "cat", 64, 138, 0.9, "happy", "open")
    television(a, 170, 74, "#4a5fa6", lambda a, x, y: coin(a, x, y, 22))
    a.solid(round_path([(196, 112), (244, 112), (236, 152), (204, 152)], 3), "#f5324f", edge=3, rim=3,
            inside=lambda: [a.fill(box_path(203 + i * 14, 110, 7, 50, 0), WHITE) for i in range(3)])
    for x, y in ((202, 108), (215, 101), (228, 103), (239, 108), (209, 97), (222, 93)):
        a.solid(ellipse_path(x, y, 9), "#fff3c4", edge=2, rim=2)


def harvest(a):
    bust(a, "bear", 74, 138, 0.95, "happy", "smile")
    basket(a, 184, 92)


def happy_hour(a):
    bust(a, "frog", 68, 138, 0.85, "happy", "open")
    for i, c in enumerate((RED, ORG, YLW, GRN, BLU, PRP)):
        a.line(ellipse_path(184, 122, 70 - i * 7), c, 7.5)
    at(a, more_moves, 184, 100, 0.62)
    clock(a, 230, 44, 24)


def new_friends(a):
    bust(a, "frog", 60, 134, 0.72, "happy", "open", -5)
    bust(a, "bunny", 200, 134, 0.78, "happy", "smile", 5)
    bust(a, "seller", 130, 140, 0.9, "happy", "open")
    for x, y, s in ((96, 34, 11), (166, 24, 14), (226, 34, 10)):
        a.solid(heart(x, y, s), "#ff3d63", edge=2.4, rim=3)


BADGES = {
    "sundae-sale": lambda a: (coin(a, 52, 70, 46), percent(a, 92, 38, 34)),
    "beach-gift": gift,
    "cone-cinema": lambda a: (a.solid(box_path(8, 22, 112, 84, 22), "#ff7fa8", edge=6, rim=9),
                              a.solid(box_path(22, 36, 84, 56, 12), "#4a5fa6", edge=4, rim=0),
                              icon(a, play, 64, 64, 2.2)),
    "berry-harvest": lambda a: (piece(a, "red", 0.62, (-23, 18)), piece(a, "red", 0.56, (24, 24)), piece(a, "red", 0.62, (2, -18))),
    "new-friends": lambda a: (a.solid(ellipse_path(64, 64, 56), "#1fa0f2", edge=6, rim=9), icon(a, people, 64, 62, 2.1)),
}


def write():
    scene("sundae-sale", sale, "#ffd3df", FOLDER)
    scene("beach-gift", present, "#d5f5c9", FOLDER)
    scene("cone-cinema", cinema, "#d9d2f2", FOLDER)
    scene("berry-harvest", harvest, "#d5f5c9", FOLDER)
    scene("happy-hour", happy_hour, "#bdeeff", FOLDER)
    scene("new-friends", new_friends, "#ffe6b0", FOLDER)
    for name, draw in BADGES.items():
        a = Art((72, 72), (128, 128))
        draw(a)
        a.save(FOLDER + name + "-badge")
