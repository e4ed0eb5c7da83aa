"""Board pieces and powerups. Every colour has its own shape."""
import math
from brush import *

CELL = (58, 58)
BOX = (128, 128)
# Size of the rewards in popups.
REWARD = (96, 96)


def strawberry(a):
    body = "M64 117C48 117 13 80 12 51C11 32 27 22 43 25C53 27 58 30 64 30C70 30 75 27 85 25C101 22 117 32 116 51C115 80 80 117 64 117Z"

    def seeds():
        for x, y, t in (
            (34, 54, 12),
            (55, 60, 4),
            (78, 58, -6),
            (98, 54, -14),
            (43, 77, 10),
            (65, 82, 0),
            (87, 77, -12),
            (56, 99, 6),
            (75, 98, -8),
        ):
            a.disc(x + 1, y + 2, 4.2, dark(RED, 0.45), 6, 0.55, t)
            a.disc(x, y, 3.3, "#ffe27a", 5, 1, t)

    a.solid(body, RED, inside=seeds)
    a.shine(31, 44, 7, 13, 35)
    leaf = "M64 31C58 37 50 45 42 42C41 38 42 36 43 34C36 37 26 36 23 29C32 28 38 22 47 19C50 17 54 15 58 15C58 10 60 6 66 4C70 6 71 11 70 15C76 15 79 17 82 19C91 22 96 28 105 29C102 36 92 37 85 34C86 37 87 39 86 42C78 45 70 37 64 31Z"
    a.solid(leaf, "#4fc22f", edge=4.5, rim=4)


def pop(a):
    a.open(14, about=(64, 64), scale=(1.08, 1.04))
    a.solid(box_path(53, 88, 22, 36, 9), "#f3c27c", edge=4.5, rim=4)
    body = "M28 45C28 20 44 6 64 6C84 6 100 20 100 45V88C100 97 95 101 87 101H41C33 101 28 97 28 88Z"

    def inside():
        a.fill(
            "M20 70C30 62 38 76 50 69C60 63 70 76 82 68C90 63 96 70 108 64V110H20Z", light(BLU, 0.62), 0.85
        )
        for x in (46, 70):
            a.fill(box_path(x + 3, 30, 12, 56, 6), dark(BLU, 0.35), 0.35)
            a.fill(box_path(x + 1, 28, 11, 56, 6), light(BLU, 0.45), 0.75)

    a.solid(body, BLU, inside=inside)
    a.shine(43, 25, 6, 12, 38)
    a.close()


def macaron(a):
    low = "M13 80C12 73 18 70 25 70H103C110 70 116 73 115 80C113 103 91 111 64 111C37 111 15 103 13 80Z"
    a.solid(low, GRN, paint=a.down(GRN, dark(GRN, 0.2)), lit=0)
    cream = smooth_path(
        [
            (17, 68),
            (28, 60),
            (100, 60),
            (111, 68),
            (106, 78),
            (95, 76),
            (85, 81),
            (74, 77),
            (63, 82),
            (52, 77),
            (42, 81),
            (32, 76),
            (22, 78),
        ]
    )
    a.solid(cream, "#fff0c9", edge=4, rim=4, outline=dark(GRN, 0.5))
    top = "M9 55C9 28 34 15 64 15C94 15 119 28 119 55C119 62 115 66 109 65C105 70 98 70 94 66C90 70 83 70 79 66C75 70 68 70 64 66C60 70 53 70 49 66C45 70 38 70 34 66C30 70 23 70 19 65C13 66 9 62 9 55Z"

    def crumbs():
        a.line("M14 56H114", dark(GRN, 0.4), 3, 0.35)
        for x, y, r in (
            (70, 29, 2.6),
            (84, 38, 3.2),
            (61, 41, 2.4),
            (97, 46, 2.6),
            (76, 48, 2.2),
            (44, 46, 2.4),
        ):
            a.disc(x, y, r, "#e9ffb8", alpha=0.9)

    a.solid(top, GRN, inside=crumbs)
    a.shine(37, 31, 14, 6, -22)


def donut(a):
    ring = ellipse_path(64, 66, 54, 52) + ellipse_path(64, 64, 15, 14)
    a.solid(ring, "#f0b263", rule="e", lit=0.2)
    icing = wave_ring(64, 61, 49.5, 2.6, 9, 10) + ellipse_path(64, 62, 19, 17)

    def sprinkles():
        for i, (r, t) in enumerate(
            ((35, 20), (30, 65), (38, 100), (32, 140), (38, 178), (30, 262), (38, 300), (32, 336))
        ):
            x, y = 64 + r * math.cos(math.radians(t)), 61 + r * math.sin(math.radians(t))
            a.open(i * 67, (x, y))
            a.line("M-4 0H4", dark(PRP, 0.4), 5.5, 0.4, 'transform="translate(1 2)"')
            a.line("M-4 0H4", ("#ffffff", "#ffe14d", "#7ff0e0", "#ffb3d9")[i % 4], 5.2)
            a.close()

    a.solid(icing, PRP, edge=4.5, rule="e", inside=sprinkles)
    a.shine(33, 37, 14, 6, -45)


def orange(a):
    a.open(-24, (4, 1), 1.04, (64, 64))
    y = 39
    half = "M14 %dH114C121 %d 123 %d 121 %dC118 86 94 105 64 105C34 105 10 86 7 %dC5 %d 7 %d 14 %dZ" % (
        y - 9,
        y - 9,
        y - 4,
        y + 3,
        y + 3,
        y - 4,
        y - 9,
        y - 9,
    )
    a.solid(half, ORG, lit=0.3)
    a.fill("M18 %dH110C110 74 90 94 64 94C38 94 18 74 18 %dZ" % (y - 2, y - 2), "#fff1cc")
    for i in range(4):
        t0, t1 = math.radians(180 - i * 45 - 4), math.radians(180 - (i + 1) * 45 + 4)
        m = (t0 + t1) / 2
        cx, cy = 64 + 8 * math.cos(m), y + 1 + 8 * math.sin(m)
        seg = round_path(
            [
                (cx, cy),
                (64 + 42 * math.cos(t0), y + 2 + 48 * math.sin(t0)),
                (64 + 47 * math.cos(m), y + 2 + 54 * math.sin(m)),
                (64 + 42 * math.cos(t1), y + 2 + 48 * math.sin(t1)),
            ],
            [3, 8, 22, 8],
        )
        a.fill(seg, a.glow("#ffc04a", "#ff9a1e", "#fb7d0c", cx=0.4, cy=0.3, r=0.8))
        a.line(
            "M%s %sL%s %s"
            % tuple(
                num(v)
                for v in (
                    64 + 22 * math.cos(m),
                    y + 22 * math.sin(m),
                    64 + 34 * math.cos(m),
                    y + 36 * math.sin(m),
                )
            ),
            "#ffe3a0",
            4,
            0.8,
        )
    a.shine(30, y + 3, 11, 4, 8)
    a.close()


def star(a):
    d = star_path(64, 69, 62, 36, radius=17)

    def inside():
        a.fill(star_path(64, 69, 43, 25, radius=12), a.down("#fff3a0", "#ffc21a"), 0.9)

    a.solid(
        d,
        YLW,
        paint=a.down("#fff08a", ("#ffd21f", 0.5), "#ffab0f"),
        inside=inside,
        outline="#b8660a",
        shade=0.3,
    )
    a.shine(53, 33, 5, 11, 22)
    a.shine(30, 56, 8, 4, 0, 0.7)


SHAPES = {"red": strawberry, "blu": pop, "grn": macaron, "prp": donut, "org": orange, "ylw": star}


def piece(a, colour, scale=1.0, at=(0, 0)):
    a.open(0, at, scale, (64, 64))
    SHAPES[colour](a)
    a.close()


def arrow(a, turn, colour, reach=61, size=17):
    """An arrowhead that points out of the cell."""
    a.open(turn, (64, 64))
    d = round_path([(reach, 0), (reach - size, -size), (reach - size, size)], 6)
    a.line(d, dark(colour, 0.62), 11)
    a.line(d, WHITE, 5)
    a.fill(d, a.down(colour, "#ff9a14"))
    a.close()


def rainbow(a, cx, cy, r, waves=6, twist=50):
    """Six coloured blades around a centre."""
    for i, c in enumerate((RED, ORG, YLW, GRN, BLU, PRP)):
        t = [math.radians(i * 60 + k) for k in (0, twist, 60 + twist, 60)]
        p = [
            (cx + q * math.cos(u), cy + q * math.sin(u))
            for q, u in (
                (r * 0.55, t[0] + 0.15),
                (r * 1.2, t[1]),
                (r * 1.25, (t[1] + t[2]) / 2),
                (r * 1.2, t[2]),
                (r * 0.55, t[3] + 0.15),
            )
        ]
        a.fill(
            "M%s %sQ%s %s %s %sL%s %sL%s %sQ%s %s %s %sZ"
            % tuple(num(v) for v in (cx, cy, *p[0], *p[1], *p[2], *p[3], *p[4], cx, cy)),
            c,
        )


def swirl(a, colour, rainbowed=False):
    """A lollipop seen from the front."""
    disc = ellipse_path(64, 64, 53)

    def inside():
        if rainbowed:
            rainbow(a, 64, 64, 56)
            return
        for i in range(6):
            t = math.radians(i * 60)
            q = [
                (64 + r * math.cos(t + k), 64 + r * math.sin(t + k))
                for r, k in ((30, 0.1), (66, 0.85), (72, 1.1), (66, 1.37), (30, 0.75))
            ]
            a.fill(
                "M64 64Q%s %s %s %sL%s %sL%s %sQ%s %s 64 64Z" % tuple(num(v) for p in q for v in p), "#fffaf0"
            )

    a.solid(disc, colour, edge=6, inside=inside, shade=0.35)


def write():
    for name, colour in PIECES.items():
        a = Art(CELL, BOX)
        piece(a, name)
        a.save("board/piece-" + name)

        for axis, turns in (("horizontal", (0, 180)), ("vertical", (90, 270))):
            a = Art(CELL, BOX)
            a.disc(64, 64, 64, a.glow((WHITE, 0, 0.95), ("#fff3b0", 0.6, 0.75), ("#ffe16b", 1, 0)))
            band = box_path(2, 28, 124, 72, 30) if axis == "horizontal" else box_path(28, 2, 72, 124, 30)
            a.solid(band, colour, edge=7, rim=7, paint=a.down(WHITE, light(colour, 0.6)))
            for t in turns:
                a.open(t, (64, 64))
                for y in (-21, 21):
                    a.fill(box_path(14, y - 3.5, 34, 7, 3.5), colour, 0.55)
                a.close()
                arrow(a, t, "#ffd21f", 63, 21)
            piece(a, name, 0.76)
            a.save("powerups/line-clear-%s-%s" % (axis, name))

        a = Art(CELL, BOX)
        a.fill(star_path(64, 64, 64, 50, 12, 5), a.glow(WHITE, ("#fff3b0", 0.7), light(colour, 0.4)))
        a.line(star_path(64, 64, 61, 49, 12, 5), dark(colour, 0.45), 5)
        ball = ellipse_path(64, 64, 43)
        a.solid(
            ball,
            colour,
            edge=5,
            paint=a.glow("#ffffff", (light(colour, 0.75), 0.45), colour, cx=0.45, cy=0.42, r=0.62),
        )
        piece(a, name, 0.58)
        a.shine(42, 39, 13, 6, -42, 0.95)
        a.save("powerups/double-burst-" + name)

        a = Art(CELL, BOX)
        swirl(a, colour)
        a.fill(ellipse_path(64, 64, 25), "#fffaf0")
        a.line(ellipse_path(64, 64, 25), dark(colour, 0.5), 4)
        piece(a, name, 0.33)
        a.shine(35, 33, 15, 6, -45)
        a.save("powerups/color-changer-" + name)
        if name == "red":
            a.size = REWARD
            a.save("rewards/candy-swirl")

    a = Art(CELL, BOX)
    swirl(a, "#d26bff", True)
    a.solid(star_path(64, 66, 31, 18, radius=9), "#fff4cf", edge=5, rim=4, outline="#8a3fae")
    a.shine(34, 34, 15, 6, -45)
    a.save("powerups/rainbow-changer")

    a = Art(CELL, BOX)
    ball = ellipse_path(64, 64, 56)

    def inside():
        rainbow(a, 64, 64, 60, twist=20)
        a.disc(64, 64, 58, a.glow((WHITE, 0, 1), (WHITE, 0.28, 0.75), (WHITE, 0.75, 0), cx=0.5, cy=0.5))
        a.disc(64, 64, 57, a.glow(("#4a1470", 0.7, 0), ("#4a1470", 1, 0.55), cx=0.42, cy=0.38, r=0.65))

    a.solid(ball, "#b45cf0", edge=6, inside=inside, outline="#5b2a86", shade=0.1)
    a.shine(43, 33, 19, 9, -35, 0.95)
    a.shine(86, 96, 9, 4, -40, 0.6)
    for x, y, s in ((64, 64, 17), (94, 42, 9), (36, 84, 8)):
        a.fill(star_path(x, y, s, s * 0.28, 4, 1), WHITE)
    a.save("powerups/color-clear")
    a.size = REWARD
    a.save("rewards/rainbow-ball")
