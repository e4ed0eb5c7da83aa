"""The promenade behind the board, in layers, and the splash picture."""
import math
import random
from brush import *
from obstacles import cone
from pieces import SHAPES
from ui import heart

W, H = 540, 960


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


def sky(a, height, horizon):
    a.add(
        '<rect width="%d" height="%d" fill="%s"/>'
        % (W, height, a.down("#38b4f4", ("#7fd6ff", 0.55), ("#d8f6ff", horizon / height), "#d8f6ff"))
    )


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


def sea(a, y, h):
    a.add(
        '<rect y="%d" width="%d" height="%d" fill="%s"/>'
        % (y, W, h, a.down("#2aa9dd", ("#37c6d8", 0.5), "#8cecdf"))
    )
    rng = random.Random(7)
    for i in range(26):
        yy, xx, w = y + 5 + (i / 26) ** 1.2 * (h - 10), rng.uniform(-20, W), rng.uniform(12, 46)
        a.line("M%s %sq%s -3 %s 0" % (num(xx), num(yy), num(w / 2), num(w)), WHITE, 1.6, 0.55)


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
    """The ice-cream truck, 360 by 250, wheels on the lower edge."""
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
    # Tubs and cones on the shelf inside.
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


def boards(a, y, h, tones=("#f6cf95", "#efc180"), seam="#cf9350"):
    """Planks that run away from the eye."""
    a.add('<rect y="%s" width="%d" height="%s" fill="%s"/>' % (num(y), W, num(h), a.down(tones[0], tones[1])))
    for i in range(-14, 24):
        x0, x1 = 270 + (i * 30 - 135), 270 + (i * 30 - 135) * 2.3
        a.line("M%s %sL%s %s" % tuple(num(v) for v in (x0, y, x1, y + h)), seam, 2, 0.75)
        a.line("M%s %sL%s %s" % tuple(num(v) for v in (x0 + 2, y, x1 + 3, y + h)), "#fff0cf", 1.4, 0.6)


def bunting(a, y, sag):
    d = "M-10 %d Q270 %d 550 %d" % (y, y + sag * 2, y)
    a.line(d, "#ffffff", 3)
    for i in range(14):
        t = (i + 0.5) / 14
        x, yy = -10 + 560 * t, (1 - t) ** 2 * y + 2 * t * (1 - t) * (y + sag * 2) + t * t * y
        c = (RED, YLW, "#35b8e8", GRN, ORG, "#b45cf0")[i % 6]
        a.open((0.5 - t) * 24, (x, yy))
        a.solid(round_path([(-13, 0), (13, 0), (0, 25)], 3), light(c, 0.15), edge=2, rim=3)
        a.close()


def level():
    a = Art((W, H))
    sky(a, H, 250)
    cloud(a, 30, 62, 1.0)
    cloud(a, 250, 120, 0.72, 0.9)
    cloud(a, 420, 160, 0.6, 0.8)
    a.fill("M0 232C40 206 90 210 130 228C170 214 200 222 226 236H0Z", "#69b99a", 0.9)
    a.fill("M0 234C30 220 60 224 84 236H0Z", "#4fa98a")
    sea(a, 234, 62)
    a.fill("M0 292C90 280 180 298 290 288C390 280 460 294 540 284V400H0Z", "#fff6dc")
    a.fill(
        "M0 297C90 285 180 303 290 293C390 285 460 299 540 289V960H0Z",
        a.down("#ffe9b8", ("#ffdc9a", 0.2), "#f8c888"),
    )
    rng = random.Random(3)
    for _ in range(150):
        y = rng.uniform(312, 955)
        a.disc(rng.uniform(0, W), y, rng.uniform(1, 2.4), "#d99a55", alpha=0.4)
    for x, y, c in ((36, 892, "#ff9dbd"), (494, 918, "#fff6e3")):
        a.solid(star_path(x, y, 15, 8, radius=5), c, edge=2, rim=3)
    a.save("backgrounds/level-sky")


def meadow():
    """Inland, where things grow: hills, fields and flowers down to the lower edge."""
    a = Art((W, H))
    sky(a, H, 250)
    cloud(a, 110, 56, 0.9)
    cloud(a, 262, 122, 0.75, 0.9)
    cloud(a, 20, 166, 0.55, 0.8)
    a.fill("M0 236C70 176 150 190 220 226C290 178 380 160 540 222V320H0Z", "#9adcc0")
    a.fill("M0 262C90 214 170 236 250 256C350 214 450 212 540 250V340H0Z", "#7fcf9c")
    a.add("<g %s>" % a.clip("M250 256C350 214 450 212 540 250V340H250Z"))
    for i in range(9):
        a.line("M%s 210Q%s 270 %s 340" % (num(300 + i * 30), num(280 + i * 38), num(240 + i * 50)), "#f0dd8a", 7, 0.75)
    a.close()
    a.fill(
        "M0 304C120 276 210 288 300 300C400 288 470 284 540 298V960H0Z",
        a.down("#c9efa0", ("#aee28c", 0.25), "#86cf7e"),
    )
    rng = random.Random(11)
    for _ in range(120):
        x, y = rng.uniform(0, W), rng.uniform(318, 950)
        a.line("M%s %sq2 -8 -2 -12m2 12q1 -7 6 -10" % (num(x), num(y)), "#5fb466", 2, 0.45)
    for _ in range(34):
        x, y, r = rng.uniform(8, W - 8), rng.uniform(330, 948), rng.uniform(3, 5)
        c = rng.choice(("#fff6e3", "#ff9dbd", "#ffe27a"))
        for i in range(5):
            t = math.radians(i * 72)
            a.disc(x + r * math.cos(t), y + r * math.sin(t), r * 0.72, c, alpha=0.9)
        a.disc(x, y, r * 0.6, "#f7b23a")
    a.save("backgrounds/level-meadow")

    # On its own, since both pictures go on mirrored beside themselves.
    a = Art((240, 240))
    sun(a, 120, 120, 34)
    a.save("backgrounds/level-sun")

    a = Art((W, 330))
    palm(a, 470, 300, 1.25)
    palm(a, 22, 296, 0.95, -1)
    a.save("backgrounds/level-palms")

    a = Art((370, 310))
    a.open(0, (4, 62), 0.98)
    truck(a)
    a.close()
    a.save("backgrounds/level-stall")

    a = Art((W, 96))
    boards(a, 6, 70)
    a.add(
        '<rect y="0" width="540" height="9" fill="#fff0cf"/><rect y="8" width="540" height="2.5" fill="#b5773a"/>'
    )
    a.add(
        '<rect y="74" width="540" height="18" fill="%s"/><rect y="74" width="540" height="3" fill="#ffe6b4"/><rect y="91" width="540" height="4" fill="#8a4a1a" fill-opacity="0.5"/>'
        % a.down("#d98e3d", "#b5692a")
    )
    a.save("backgrounds/level-promenade")

    a = Art((W, 60))
    bunting(a, 6, 14)
    a.save("backgrounds/level-bunting")
    for i, s in enumerate((1.3, 0.9)):
        a = Art((round(142 * s), round(68 * s)))
        cloud(a, 0, 0, s, from_above=True)
        a.save("backgrounds/cloud-%d" % (i + 1))


def splash():
    # The middle 540 are seen on every screen, the rest on broad ones.
    side = 110
    a = Art((W + 2 * side, H))
    a.add('<rect width="%d" height="960" fill="%s"/>' % (W + 2 * side, a.down("#2fa9f0", ("#7fdcff", 0.5), "#fff3d0")))
    a.open(0, (side, 0))
    for i in range(16):
        t, k = math.radians(i * 22.5), math.radians(5.6)
        a.fill(
            "M270 560L%s %sL%s %sZ"
            % tuple(
                num(v)
                for v in (
                    270 + 900 * math.cos(t - k),
                    560 + 900 * math.sin(t - k),
                    270 + 900 * math.cos(t + k),
                    560 + 900 * math.sin(t + k),
                )
            ),
            WHITE,
            0.16,
        )
    a.disc(270, 560, 330, a.glow((WHITE, 0, 0.9), (WHITE, 1, 0)))
    cloud(a, -30, 90, 1.5)
    cloud(a, 400, 60, 1.2)
    cloud(a, 380, 420, 1.1, 0.8)
    cloud(a, -20, 480, 1.0, 0.8)
    cloud(a, 566, 250, 0.9, 0.9)
    cloud(a, -104, 300, 0.8, 0.9)
    a.open(0, (-side, 0), (1 + 2 * side / W, 1))
    sea(a, 770, 60)
    a.close()
    a.fill("M-110 812C-60 806 -30 827 0 822C130 800 300 836 540 806C580 800 620 812 650 806V960H-110Z", a.down("#fff0c8", "#ffd08a"))
    palm(a, -62, 850, 1.15)
    palm(a, 610, 852, 1.2, -1)
    palm(a, 60, 880, 1.9, -1)
    palm(a, 480, 890, 2.0)
    a.open(0, (50, 600), 1.2)
    truck(a)
    a.close()
    for name, x, y, s, t in (
        ("red", 22, 560, 0.72, -24),
        ("ylw", 92, 466, 0.66, -14),
        ("prp", 184, 418, 0.66, -6),
        ("blu", 282, 418, 0.68, 2),
        ("grn", 374, 466, 0.66, 12),
        ("org", 436, 560, 0.72, 20),
    ):
        a.open(t, (x, y), s, (64, 64))
        SHAPES[name](a)
        a.close()
    a.close()
    a.save("backgrounds/splash")


def write():
    level()
    meadow()
    splash()
