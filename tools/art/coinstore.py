"""The coin store: seven packs of increasing size, and the parts of the store's cells."""
import random
import re

from backgrounds import truck, awning
from brush import *
from ui import coin

SIZE, BOX = (132, 112), (264, 224)


def heap(a, seed, places, r=19):
    """Coins at the given positions, from back to front, with slightly varied rotation."""
    rng = random.Random(seed)
    for x, y in places:
        a.open(rng.uniform(-24, 24), (0, 0), (1, rng.uniform(0.86, 1)), (x, y))
        coin(a, x, y, r)
        a.close()


def rows(*ends, y=0, step=15, gap=27):
    """Returns the positions of coins in rows, from the top down. `ends` has the centre and number of each row."""
    out = []
    for i, (middle, count) in enumerate(ends):
        out += [(middle + (k - (count - 1) / 2) * gap, y + i * step) for k in range(count)]
    return out


def sparkle(a, *places):
    for x, y, r in places:
        a.fill(star_path(x, y, r, r * 0.2, 4, 1), "#fffbe0")


def vessel(a, top, bottom, y0, y1, colour, middle=132, inside=None, edge=4.5):
    body = round_path([(middle - top, y0), (middle + top, y0), (middle + bottom, y1), (middle - bottom, y1)], [4, 4, 14, 14])
    a.solid(body, colour, edge=edge, rim=8, inside=inside)
    a.solid(box_path(middle - top - 7, y0 - 7, 2 * top + 14, 15, 7), light(colour, 0.25), edge=edge, rim=4)


def scoop(a):
    a.shadow(132, 196, 82, 12)
    a.line("M176 130L236 84", dark("#8fb7d8", 0.35), 22)
    a.line("M176 130L236 84", a.down("#eaf6ff", "#8fb7d8"), 14)
    heap(a, 1, [(104, 104), (150, 100), (126, 88)], 24)
    a.solid("M56 116H200C200 160 172 190 128 190C84 190 56 160 56 116Z", "#9cc4e4", edge=5, rim=9)
    a.solid(box_path(48, 108, 160, 16, 8), "#d3eaf9", edge=4, rim=4, outline=dark("#9cc4e4", 0.5))
    a.shine(84, 146, 9, 20, 24, 0.7)


def pint(a):
    a.shadow(132, 204, 74, 12)
    heap(a, 2, rows((132, 2), (132, 3), (132, 3), y=62, step=17, gap=36), 23)

    def stripes():
        for i in range(5):
            a.fill("M%d 100H%dL%d 210H%dZ" % (72 + i * 28, 86 + i * 28, 88 + i * 22, 78 + i * 22), PINK, 0.9)
    vessel(a, 66, 48, 112, 200, "#fff1dc", inside=stripes)


def cone(a):
    a.shadow(132, 212, 50, 10)
    heap(a, 3, rows((132, 1), (132, 2), (132, 3), (132, 4), (132, 3), y=28, step=18, gap=32), 22)

    def waffle():
        for i in range(-8, 9):
            a.line("M%d 100L%d 220" % (132 + i * 18, 132 + i * 18 + 60), dark(WAFFLE, 0.25), 3, 0.6)
            a.line("M%d 100L%d 220" % (132 + i * 18, 132 + i * 18 - 60), dark(WAFFLE, 0.25), 3, 0.6)
    a.solid(round_path([(66, 108), (198, 108), (132, 216)], [10, 10, 12]), WAFFLE, edge=5, rim=7, inside=waffle)
    a.solid(box_path(58, 100, 148, 18, 9), light(WAFFLE, 0.25), edge=4.5, rim=4, outline=dark(WAFFLE, 0.5))


def bowl(a):
    a.shadow(132, 208, 92, 12)
    heap(a, 4, rows((132, 2), (132, 3), (132, 4), (132, 5), (132, 6), y=40, step=17, gap=32), 22)
    a.solid(round_path([(104, 180), (160, 180), (180, 208), (84, 208)], 6), TEAL, edge=4.5, rim=5)
    a.solid("M34 118H230C226 166 186 188 132 188C78 188 38 166 34 118Z", MINT, edge=5, rim=10, outline=dark(TEAL, 0.45))
    a.solid(box_path(24, 108, 216, 17, 8), light(MINT, 0.4), edge=4.5, rim=4, outline=dark(TEAL, 0.45))
    a.shine(66, 144, 9, 18, 30, 0.7)


def tub(a):
    a.shadow(132, 210, 106, 12)
    heap(a, 5, rows((132, 3), (132, 4), (132, 5), (132, 6), (132, 7), y=34, step=17, gap=31), 22)

    def label():
        a.fill(ellipse_path(132, 162, 46, 30), "#fff6e3")
        a.line(ellipse_path(132, 162, 46, 30), "#c8497c", 3)
        a.open(0, (0, 0))
        coin(a, 132, 162, 20)
        a.close()
    vessel(a, 108, 90, 114, 208, PRP, inside=label)


def cooler(a):
    a.shadow(132, 212, 118, 11)
    # The open lid at the back.
    a.solid(round_path([(34, 30), (230, 30), (240, 96), (24, 96)], 12), "#eaf6ff", edge=5, rim=8, outline="#3f6f9a")
    a.solid(round_path([(50, 42), (214, 42), (222, 88), (42, 88)], 8), "#bfe0f5", edge=0, rim=4)
    heap(a, 6, rows((132, 4), (132, 5), (132, 6), (132, 7), y=58, step=16, gap=31), 22)

    def belt():
        a.fill("M0 146H264V166H0Z", "#fff6e3", 0.95)
        for i in range(4):
            a.fill(star_path(60 + i * 48, 156, 8, 4, radius=1), YLW)
    a.solid(box_path(16, 110, 232, 98, 16), BLU, edge=5, rim=10, inside=belt)
    a.solid(box_path(8, 102, 248, 18, 9), "#eaf6ff", edge=4.5, rim=4, outline="#3f6f9a")
    for x in (6, 242):
        a.solid(box_path(x, 136, 16, 34, 7), "#fff6e3", edge=4, rim=3, outline="#3f6f9a")


def coin_truck(a):
    heap(a, 7, rows((104, 4), (104, 5), (104, 6), y=24, step=15, gap=27), 19)
    a.open(0, (6, 42), 0.7)
    truck_without_cone(a)
    a.close()
    heap(a, 8, [(30, 204), (232, 206), (56, 210), (204, 211), (84, 213), (176, 214)], 13)
    sparkle(a, (226, 40, 13), (20, 60, 9))


def truck_without_cone(a):
    """The truck without the cone on its roof, which is replaced by coins."""
    whole = Art((360, 250))
    truck(whole)
    end = next(i for i, part in enumerate(whole.body) if part.startswith("<g transform") and "rotate(-10)" in part)
    names = {}
    for key, name in whole._made.items():
        names[name] = a._def(*key)
    for part in whole.body[:end]:
        a.add(re.sub(r"url\(#(d\d+)\)", lambda m: "url(#%s)" % names[m[1]], part))


PACKS = (("scoop", scoop), ("pint", pint), ("cone", cone), ("bowl", bowl), ("tub", tub), ("cooler", cooler), ("truck", coin_truck))


def cell(name, paper, edge):
    a = Art((96, 96), (96, 96), (26, 26, 26, 26))
    a.solid(box_path(3, 3, 90, 90, 22), paper, edge=4, rim=5, outline=edge, paint=a.down(light(paper, 0.5), paper))
    a.save("store/" + name)


def write():
    for name, draw in PACKS:
        a = Art(SIZE, BOX)
        draw(a)
        a.save("store/coins-" + name)
    cell("cell", "#fff0cf", "#eda64c")
    cell("cell-orange", "#ffc266", "#c8641a")
    # The sale badge in a cell's corner.
    a = Art((76, 76), (152, 152))
    a.solid(wave_ring(76, 76, 62, 6, 12), RED, edge=6, rim=9)
    a.open(-14, (0, 0), 1, (76, 76))
    a.line("M54 100L98 52", WHITE, 11)
    for x, y in ((54, 58), (98, 94)):
        a.line(ellipse_path(x, y, 11), WHITE, 9)
    a.close()
    a.save("store/sale")
    a = Art((96, 34), (192, 68), (24, 8, 24, 8))
    a.solid(box_path(4, 4, 184, 60, 28), PINK, edge=6, rim=7, outline="#a8325f")
    a.save("store/badge")
    # The awning above the list.
    a = Art((540, 60), (540, 60))
    awning(a, 0, 0, 540, 46, 15)
    a.save("store/awning")
