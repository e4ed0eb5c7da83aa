"""The map's drawer: its tabs and their icons, the worlds' pictures and the pieces of the diamond puzzle."""
import math
from brush import *
from backgrounds import awning, cloud, palm, sun
from logo import scoop
from rewards import gem


def tab(name, edge, paper):
    """A tab attached to the right edge of the screen."""
    a = Art((92, 74))
    d = "M96 2H24C11 2 3 10 3 22V52C3 64 11 72 24 72H96Z"
    a.fill(d, edge)
    a.fill("M96 4.5H24C13 4.5 5.5 12 5.5 22V51C5.5 61 13 68 24 68H96Z", a.down(*paper))
    a.line("M92 9H25C16 9 10.5 14 10 23", WHITE, 3, 0.7)
    a.save("drawer/" + name)


def gear(a):
    pts = []
    for i in range(8):
        for o, r in ((-14, 34), (-9, 50), (9, 50), (14, 34)):
            t = math.radians(i * 45 + o)
            pts.append((64 + r * math.cos(t), 62 + r * math.sin(t)))
    a.solid(round_path(pts, 6), "#7fa8e8", edge=6, rim=8)
    a.solid(ellipse_path(64, 62, 17), "#fff1d6", edge=6, rim=0)


def chart(a):
    """A folded map with a flag."""
    for x, s, c in ((12, 1, "#ffe6b0"), (46, -1, "#f5cf86"), (80, 1, "#ffe6b0")):
        y = 30 if s > 0 else 42
        a.solid(
            round_path([(x, y), (x + 34, y + 12 * s), (x + 34, y + 12 * s + 66), (x, y + 66)], 3), c, edge=5, rim=5
        )
    a.line("M24 86C36 60 50 92 62 74S84 66 92 82", "#f0437a", 7, more='stroke-dasharray="1 13"')
    a.line("M92 80V20", "#7a4226", 7)
    a.solid(round_path([(95, 12), (124, 24), (95, 38)], 4), "#ff5f8f", edge=5, rim=5)


def bag(a):
    """A rucksack."""
    a.line("M46 30C44 8 84 8 82 30", "#7a2f6b", 12)
    a.line("M46 30C44 8 84 8 82 30", "#c98ae8", 5)
    a.solid("M22 66C22 34 40 24 64 24S106 34 106 66V104C106 114 100 118 92 118H36C28 118 22 114 22 104Z", "#a45cf0")
    a.solid(box_path(36, 70, 56, 38, 11), "#ffb83d", edge=5, rim=6)
    a.line("M38 82H90", dark("#ffb83d", 0.4), 4)
    a.solid(box_path(57, 76, 14, 17, 4), "#fff1d6", edge=4, rim=0)
    a.shine(42, 44, 12, 6, -35)


def cone(a, colour, cream):
    a.solid("M38 62H90L68 118C66 122 62 122 60 118Z", "#eda64c" if colour else "#a897ac", edge=5, rim=5)
    a.open(0, (64, 44))
    a.solid(scoop(30, 1.2), cream, edge=5, rim=6)
    a.close()
    a.shine(52, 32, 7, 4)


def landscape(name, draw):
    a = Art((372, 112))
    frame = box_path(3, 3, 366, 106, 18)
    a.add("<g %s>" % a.clip(frame))
    draw(a)
    a.close()
    a.line(box_path(3, 3, 366, 106, 18), "#7a4226", 5, 0.55)
    a.line(box_path(6.5, 6.5, 359, 99, 15), WHITE, 2.5, 0.7)
    a.save("drawer/world-" + name)


def backdrop(a, *stops):
    a.fill("M0 0H372V112H0Z", a.down(*stops))


def pier(a):
    backdrop(a, "#38b4f4", "#d8f6ff")
    sun(a, 292, 30, 13)
    cloud(a, 40, 8, 0.5)
    cloud(a, 170, 16, 0.38)
    a.fill("M0 60H372V112H0Z", a.down("#2aa9dd", "#8cecdf"))
    for x, y, w in ((30, 67, 26), (120, 72, 34), (228, 66, 24), (318, 74, 30)):
        a.line("M%s %sq%s -3 %s 0" % (x, y, w / 2, w), WHITE, 1.8, 0.7)
    a.fill("M0 88C90 74 260 78 372 92V112H0Z", a.down("#fff0c8", "#ffd08a"))
    for x in range(196, 330, 22):
        a.line("M%s 66V96" % x, "#8a5228", 5)
    a.fill("M184 60H344V70H184Z", a.down("#f6cf95", "#cf9350"))
    a.solid(box_path(226, 32, 74, 30, 3), "#fff1d6", edge=2.5, rim=2)
    awning(a, 218, 20, 90, 18, 7)
    palm(a, 52, 104, 0.52)
    palm(a, 112, 108, 0.4, -1)


def hills(a):
    backdrop(a, "#ffb3c8", ("#ffe0c0", 0.6), "#fff3d0")
    cloud(a, 212, 8, 0.45)
    sun(a, 84, 34, 12)
    for d, c in (
        ("M-10 74C50 26 120 34 180 70S320 22 390 60V120H-10Z", "#a7d97a"),
        ("M-10 92C70 50 150 66 220 88S330 60 390 80V120H-10Z", "#6cc65a"),
    ):
        a.solid(d, c, edge=0, rim=5)
    a.fill("M-10 102C80 82 200 90 390 100V120H-10Z", "#49ab4c")
    for x, y, s in ((40, 78, 1), (120, 68, 0.8), (196, 84, 1.1), (278, 72, 0.9), (336, 82, 1.1)):
        a.open(0, (x, y), s)
        a.solid(ellipse_path(0, 0, 17, 14), "#3f9f45", edge=2.5, rim=4)
        for bx, by in ((-8, -3), (1, 4), (8, -4), (-1, -8)):
            a.disc(bx, by, 3.6, "#f5324f")
            a.disc(bx - 1, by - 1.2, 1.1, WHITE, alpha=0.9)
        a.close()


def peak(a):
    backdrop(a, "#3a5fc0", ("#8fb6f5", 0.7), "#d6ecff")
    for x, y, r in ((30, 20, 1.5), (96, 12, 2), (164, 26, 1.4), (236, 10, 1.8), (344, 22, 2)):
        a.disc(x, y, r, WHITE)
    for x, top, w, c in ((92, 26, 92, "#7f9fe0"), (292, 20, 100, "#7f9fe0"), (192, 10, 118, "#6a8bd6")):
        a.solid(round_path([(x - w, 116), (x, top), (x + w, 116)], 7), c, edge=0, rim=6)
        k = 0.36
        a.fill(
            "M%s %sL%s %sL%s %sL%s %sL%s %sL%s %sZ"
            % tuple(
                num(v)
                for v in (
                    x, top + 1, x + w * k, top + 106 * k, x + w * 0.16, top + 29, x, top + 44,
                    x - w * 0.15, top + 30, x - w * k, top + 106 * k,
                )
            ),
            "#ffffff",
        )
    a.fill("M-10 96C80 80 180 98 250 90S340 84 390 94V120H-10Z", a.down("#ffffff", "#cfe6fb"))
    for x, s in ((34, 1), (66, 0.75), (322, 1), (352, 0.8)):
        a.open(0, (x, 104), s)
        for i in range(3):
            w, y = 17 - i * 4.5, -4 - i * 13
            a.solid(round_path([(-w, y), (0, y - 20), (w, y)], 3), "#2f8f86", edge=2, rim=3)
            a.line("M%s %sL0 %s" % (num(-w * 0.5), y - 9, y - 18), WHITE, 3)
        a.close()


def puzzle():
    """The diamond puzzle of a box: its empty outline, and its two or six pieces."""
    size, box = (104, 104), (128, 128)
    diamond = "M%sZ" % "L".join(
        "%s %s" % (num(64 + x * 56), num(62 + y * 56))
        for x, y in ((-0.6, -0.8), (0.6, -0.8), (1, -0.25), (0, 1), (-1, -0.25))
    )
    middle = "M64 -9V40C82 34 82 62 64 56V140"
    cuts = {
        "tutorial": ([middle + "H-9V-9Z", middle + "H140V-9Z"], [middle]),
        "normal": (
            [
                "M%s %sH%sV%sH%sZ" % (x0, y0, x1, y1, x0)
                for y0, y1 in ((-9, 46), (46, 80), (80, 140))
                for x0, x1 in ((-9, 64), (64, 140))
            ],
            ["M64 -9V140", "M-9 46H140", "M-9 80H140"],
        ),
    }
    for name, (pieces, lines) in cuts.items():
        a = Art(size, box)
        a.fill(diamond, "#c79a5e", 0.35)
        a.add("<g %s>" % a.clip(diamond))
        for line in lines:
            a.line(line, "#9a6a35", 3.5, 0.7, 'stroke-dasharray="6 7"')
        a.close()
        a.line(diamond, "#9a6a35", 5)
        a.save("drawer/puzzle-" + name)
        for i, piece in enumerate(pieces):
            a = Art(size, box)
            a.add("<g %s>" % a.clip(piece))
            gem(a, 64, 62, 56)
            a.add("<g %s>" % a.clip(diamond))
            a.line(piece, "#ffffff", 4, 0.75)
            a.close()
            a.close()
            a.save("drawer/puzzle-%s-%d" % (name, i + 1))


def letter(a):
    a.solid(box_path(14, 30, 100, 74, 12), "#fff1d6", edge=6, rim=8)
    a.line("M22 40L64 74L106 40", "#e0b98a", 7)
    a.solid("M64 98C50 88 38 78 38 64C38 48 58 46 64 60C70 46 90 48 90 64C90 78 78 88 64 98Z", "#ff4f7a", edge=5, rim=6)


def write():
    tab("tab", "#c8497c", ("#ffd3e0", "#ff9dbd"))
    tab("tab-selected", "#b8570a", ("#fff6c4", "#ffcf4a"))
    for name, draw in (("settings", gear), ("worlds", chart), ("inventory", bag), ("messages", letter)):
        a = Art((54, 54), (128, 128))
        draw(a)
        a.save("drawer/icon-" + name)
    for name, colour, cream in (("locked", False, "#c3b3c6"), ("open", True, "#ff9dbd")):
        a = Art((46, 46), (128, 128))
        cone(a, colour, cream)
        a.save("drawer/shop-" + name)
    a = Art((46, 46), (128, 128))
    cone(a, True, "#8be6cf")
    a.line("M66 88L84 106L116 66", "#2f7a22", 22)
    a.line("M66 88L84 106L116 66", "#8df04f", 11)
    a.save("drawer/shop-done")
    landscape("1", pier)
    landscape("2", hills)
    landscape("3", peak)
    puzzle()
