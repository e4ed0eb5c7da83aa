"""Shared parts of the backgrounds: clouds, palms, the ice-cream truck."""
import math
from brush import *
from obstacles import cone
from ui import heart

def cloud(a, x, y, s, alpha=1.0, from_above=False):
    a.open(0, (x, y), s, alpha=alpha)
    d = "M20 62C2 62 0 38 18 36C16 16 44 8 54 24C62 2 98 4 102 28C118 18 138 32 130 46C142 50 140 62 126 62Z"
    if from_above:
        d = d.replace("C142 50 140 62 126 62Z", "C143 50 138 64 124 59C114 70 88 70 80 60C70 69 46 69 38 58C33 63 26 62 20 62Z")
    a.fill(d, a.down("#ffffff", ("#ffffff", 0.5), "#d5effd"))
    a.add("<g %s>" % a.clip(d))
    a.fill("M0 70V52C20 58 34 46 52 52C74 58 92 44 112 52C124 56 134 50 144 54V70Z", "#b9e2fa", 0.55)
    a.close()
    a.close()


def sun(a, x, y, r):
    a.disc(x, y, r * 3.4, a.glow(("#fffbd0", 0, 0.9), ("#fff3a0", 0.35, 0.4), ("#fff3a0", 1, 0)))
    for i in range(12):
        t = math.radians(i * 30 + 8)
        a.fill(
            "M%s %sL%s %sL%s %sZ"
            % tuple(
                num(v)
                for v in (
                    x + r * 1.15 * math.cos(t - 0.1),
                    y + r * 1.15 * math.sin(t - 0.1),
                    x + r * 1.7 * math.cos(t),
                    y + r * 1.7 * math.sin(t),
                    x + r * 1.15 * math.cos(t + 0.1),
                    y + r * 1.15 * math.sin(t + 0.1),
                )
            ),
            "#fff0a0",
            0.9,
        )
    a.disc(x, y, r, a.glow("#fffde0", ("#ffea7a", 0.6), "#ffd23a", cx=0.4, cy=0.35, r=0.7))


def palm(a, x, y, s, flip=1):
    a.open(0, (x, y), (s * flip, s))
    a.line("M0 0C-4 -50 6 -100 26 -140", "#8a5228", 17)
    a.line("M0 0C-4 -50 6 -100 26 -140", "#c98a4a", 11)
    for i in range(8):
        a.line("M%s %sl11 3" % (num(-8 + i * i * 0.42), num(-12 - i * 15.5)), "#8a5228", 2.5, 0.7)
    a.open(0, (26, -142))
    # Fronds arch out to both sides and droop at their tips; the near ones are the lightest.
    for c, fronds in (
        ("#2f9a4a", ((-62, 58), (-30, 80))),
        ("#3fb552", ((-46, 74), (-8, 84))),
        ("#58cc5c", ((22, 66), (-22, 62))),
    ):
        for side in (1, -1):
            a.open(0, scale=(side, 1))
            for t, l in fronds:
                a.open(t)
                d = "M0 2C%s -20 %s -18 %s 20C%s 8 %s 8 0 10Z" % tuple(
                    num(v) for v in (l * 0.3, l * 0.8, l, l * 0.78, l * 0.35)
                )
                a.solid(d, c, edge=2.5, rim=3)
                a.line(
                    "M4 4C%s -7 %s -5 %s 9" % tuple(num(v) for v in (l * 0.3, l * 0.65, l * 0.86)),
                    light(c, 0.5),
                    1.6,
                    0.7,
                )
                a.close()
            a.close()
    for x2, y2 in ((-5, 6), (7, 8)):
        a.solid(ellipse_path(x2, y2, 7), "#a8683a", edge=2.5, rim=3)
    a.close()
    a.close()


def awning(a, x, y, w, h, stripes=9):
    """Striped cloth with a scalloped hem."""
    step = w / stripes
    for i in range(stripes):
        c = "#fff8ec" if i % 2 else "#ff5f86"
        x0, inset = x + i * step, h * 0.22
        t = lambda v: x + inset + (v - x) * (w - 2 * inset) / w
        a.fill(
            "M%s %sL%s %sL%s %sA%s %s 0 0 1 %s %sZ"
            % tuple(
                num(v)
                for v in (t(x0), y, t(x0 + step), y, x0 + step, y + h, step / 2, step * 0.42, x0, y + h)
            ),
            a.down(c, (c, 0.55), dark(c, 0.16)),
        )
    a.line("M%s %sH%s" % (num(x + h * 0.22), num(y), num(x + w - h * 0.22)), "#c8497c", 6)
    a.fill(
        "M%s %sH%sL%s %sH%sZ"
        % tuple(
            num(v) for v in (x + h * 0.22, y, x + w - h * 0.22, x + w - h * 0.1, y + h * 0.4, x + h * 0.1)
        ),
        WHITE,
        0.18,
    )


def wheel(a, x, y, r):
    a.disc(x, y, r, "#3d2a55")
    a.disc(x, y, r * 0.68, a.down("#ffffff", "#c9d8ea"))
    a.disc(x, y, r * 0.34, "#ff7fa8")
    a.line(
        "M%s %sA%s %s 0 0 1 %s %s"
        % tuple(num(v) for v in (x - r * 0.8, y - r * 0.2, r * 0.84, r * 0.84, x - r * 0.1, y - r * 0.83)),
        WHITE,
        2,
        0.4,
    )


def truck(a):
    """The ice-cream truck, 360 by 250, with its wheels on the lower edge."""
    a.shadow(182, 240, 180, 13, 0.45)
    a.solid(
        "M22 66C22 52 32 44 46 44H262C276 44 286 52 290 62L304 112C334 114 350 124 350 146V212C350 220 344 224 336 224H36C28 224 22 218 22 210Z",
        "#7fe3cf",
        edge=4,
        rim=8,
        outline="#1f7f86",
    )
    a.fill("M24 166H348V210C348 218 344 222 336 222H36C28 222 24 216 24 210Z", a.down("#fffaf0", "#ffe3c0"))
    a.line("M24 166H348", "#1f7f86", 3)
    a.solid(
        "M268 72C276 72 280 76 282 82L294 120C295 126 292 128 288 128H262C257 128 254 126 254 120V80C254 75 258 72 268 72Z",
        "#c9f2ff",
        edge=4,
        rim=5,
        outline="#1f7f86",
    )
    a.fill("M262 78L276 78L264 118Z", WHITE, 0.7)
    a.solid(box_path(48, 78, 188, 72, 8), "#6b3a5c", edge=4, rim=0, paint=a.down("#4a2550", "#8a5078"))
    # Tubs of ice cream on the shelf inside.
    for i, c in enumerate(("#ff9dbd", "#fff1c9", "#8fe3cf", "#b98af0", "#ffb35a")):
        a.solid(ellipse_path(76 + i * 33, 100, 12, 11), c, edge=2, rim=3)
        a.solid(
            round_path([(62 + i * 33, 102), (90 + i * 33, 102), (86 + i * 33, 119), (66 + i * 33, 119)], 3),
            "#fff6e3",
            edge=2,
            rim=2,
            outline="#8a5078",
        )
    a.fill("M50 119H234V124H50Z", "#e0a05a")
    a.solid(box_path(38, 144, 208, 15, 6), "#ffd28a", edge=3, rim=3)
    awning(a, 30, 52, 224, 40)
    a.solid(heart(126, 194, 16), "#ff5f86", edge=2.5, rim=3)
    for x in (74, 178):
        a.solid(star_path(x, 194, 11, 6, radius=2), "#ffd21f", edge=2, rim=2)
    a.solid(box_path(334, 176, 20, 14, 6), "#ffe98a", edge=3, rim=2)
    a.solid(box_path(18, 210, 340, 12, 6), "#b9cbe0", edge=3, rim=3)
    for x in (92, 292):
        wheel(a, x, 222, 24)
    # The giant cone on the roof.
    a.open(-10, (120, -28), 0.66)
    cone(a)
    a.close()


def bunting(a, left, right, y, sag, count):
    """Bunting between two points, sagging in the middle."""
    d = "M%s %s Q%s %s %s %s" % tuple(num(v) for v in (left, y, (left + right) / 2, y + sag * 2, right, y))
    a.line(d, "#ffffff", 3)
    for i in range(count):
        t = (i + 0.5) / count
        x, yy = left + (right - left) * t, y + 4 * t * (1 - t) * sag
        c = (RED, YLW, "#35b8e8", GRN, ORG, "#b45cf0")[i % 6]
        a.open((0.5 - t) * 24, (x, yy))
        a.solid(round_path([(-13, 0), (13, 0), (0, 25)], 3), light(c, 0.15), edge=2, rim=3)
        a.close()


def write():
    a = Art((370, 310))
    a.open(0, (4, 62), 0.98)
    truck(a)
    a.close()
    a.save("backgrounds/level-stall")
    for i, s in enumerate((1.3, 0.9)):
        a = Art((round(142 * s), round(68 * s)))
        cloud(a, 0, 0, s, from_above=True)
        a.save("backgrounds/cloud-%d" % (i + 1))
