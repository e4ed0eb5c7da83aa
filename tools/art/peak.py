"""The third world: from the snowy woods over the frozen lake and the glacier to the palace on the summit."""
import math
import random
from brush import *
from obstacles import flake
from sights import cone_mountain, lantern
from ui import heart
from worlds import END, S, SIDE, W, World, alive, along, bridge, bush, clouds, dim_sides, fir, ground, place, smoke

PEAK = World(
    "world-3",
    [
        (-70, 190, 114, 4),
        (84, 392, -114, 4),
        (110, 594, -114, 4),
        (-24, 796, 114, 4),
        (-106, 1000, 114, 4),
        (-60, 1204, 114, 4),
        (78, 1408, -114, 4),
        (112, 1612, -114, 4),
        (-34, 1816, 114, 4),
        (-104, 2020, 114, 4),
        (0, 2225, 0, 100),
        (0, 2480, 0, 0),
    ],
    (0, 2570),
    shops=[(-180, 500)],
)
ICES = ("#ff9dc4", "#8fe3cf", "#ffe08a", "#c9a0f5", "#9fd8ff")


def chalet(a, x, y, s, c="#ff7fa8"):
    """A gingerbread house with a thick roof of icing."""
    a.open(0, (x, y), s)
    a.shadow(2, 2, 74, 16, 0.36)
    a.solid("M-50 2V-58H50V2Z", "#c9824a", edge=4, rim=7, outline="#6e3520")
    for i in range(3):
        a.line("M-48 %dH48" % (-10 - i * 17), "#8a4a2a", 2.2, 0.55)
    gable = "M-50 -56L0 -112L50 -56Z"
    a.solid(gable, "#d9965a", edge=4, rim=6, outline="#6e3520")
    a.solid("M-15 2V-26A15 14 0 0 1 15 -26V2Z", c, edge=3.5, rim=4)
    a.disc(8, -14, 2.8, "#fff3a0")
    for wx in (-33, 33):
        a.disc(wx, -32, 25, a.glow(("#fff3a0", 0, 0.55), ("#fff3a0", 1, 0)))
        a.solid(box_path(wx - 10, -44, 20, 22, 5), "#fff08a", edge=3.5, rim=3, outline="#6e3520")
        a.line("M%d -43v20M%d -33h18" % (wx, wx - 9), "#6e3520", 2.4)
        a.line("M%d -22h24" % (wx - 12), WHITE, 6)
    a.solid(heart(0, -76, 10), c, edge=2.5, rim=2)
    a.solid(box_path(22, -118, 17, 38, 3), "#a8623a", edge=3.5, rim=3)
    a.solid(box_path(18, -124, 25, 11, 5), WHITE, edge=3, rim=2, outline="#7fa3d6")
    icing = "M0 -124C8 -124 12 -120 16 -115L66 -60C72 -52 66 -42 58 -44C52 -34 44 -40 43 -50L0 -96L-43 -50C-44 -38 -52 -36 -56 -44C-66 -42 -72 -52 -66 -60L-16 -115C-12 -120 -8 -124 0 -124Z"
    a.solid(icing, "#f4fbff", edge=3.5, rim=6, outline="#7fa3d6", shade=0.16)
    for i, (dx, dy) in enumerate(((-44, -72), (-28, -90), (-12, -107), (12, -107), (28, -90), (44, -72))):
        a.solid(ellipse_path(dx, dy, 5.4), list(PIECES.values())[i], edge=2, rim=2)
    a.close()


def snowman(a, x, y, s, scarf="#ff5f86"):
    """A snowman of three scoops, with a cone as his hat."""
    a.open(0, (x, y), s)
    a.shadow(2, 2, 34, 9, 0.32)
    a.line("M-22 -44L-46 -62M-38 -56L-46 -50M22 -44L46 -60M38 -55L47 -48", "#8a5228", 4.4)
    for cy, r in ((-20, 27), (-54, 20)):
        a.solid(ellipse_path(0, cy, r, r * 0.92), "#f7fcff", edge=3.2, rim=7, outline="#7fa3d6", shade=0.18)
    a.solid(ellipse_path(0, -80, 16), "#f7fcff", edge=3.2, rim=5, outline="#7fa3d6", shade=0.18)
    a.solid("M-17 -68C-8 -62 8 -62 17 -68V-60C8 -53 -8 -53 -17 -60Z", scarf, edge=2.6, rim=3)
    a.solid("M9 -62L20 -36L10 -33L2 -58Z", scarf, edge=2.6, rim=3)
    for ex in (-6, 6):
        a.disc(ex, -83, 2.5, "#3a2a4a")
    a.solid(round_path([(0, -80), (20, -76), (0, -73)], 2), "#ff9420", edge=2, rim=1)
    for by in (-24, -42):
        a.disc(0, by, 2.8, "#3a2a4a")
    a.solid("M-17 -91H17L3 -126C2 -129 -2 -129 -3 -126Z", "#f0b05a", edge=3, rim=4, outline="#8a4a1a")
    a.line("M-10 -95L8 -112M10 -95L-7 -112", "#a8641c", 2)
    a.close()


def igloo(a, x, y, s):
    """An igloo of vanilla bricks."""
    a.open(0, (x, y), s)
    a.shadow(4, 2, 76, 16, 0.34)
    dome = "M-62 2C-66 -76 62 -76 62 2Z"

    def bricks():
        for row in range(4):
            a.line("M-70 %dH70" % (-13 - row * 14), "#8fb4e0", 2.4, 0.8)
            for i in range(-4, 5):
                a.line("M%d %dv-14" % (i * 24 + row % 2 * 12, 1 - row * 14), "#8fb4e0", 2.4, 0.8)

    a.solid(dome, "#e9f5ff", edge=4, rim=9, outline="#5f86c4", inside=bricks, shade=0.2)
    a.solid("M-34 4V-22A26 25 0 0 1 18 -22V4Z", "#f7fbff", edge=4, rim=5, outline="#5f86c4", shade=0.2)
    a.fill("M-25 4V-20A17 18 0 0 1 9 -20V4Z", a.down("#4a5fa6", "#ffb35a"))
    a.line("M30 -50V-92", "#8a5228", 4)
    a.solid("M32 -94L62 -84L32 -72Z", "#ff5f86", edge=2.6, rim=2)
    a.close()


def crystals(a, x, y, s, c="#8fd0ff"):
    """Rock candy that grows out of the ice and glows a little."""
    a.open(0, (x, y), s)
    a.disc(0, -26, 78, a.glow((light(c, 0.5), 0, 0.5), (light(c, 0.5), 1, 0)))
    a.shadow(2, 2, 52, 12, 0.3)
    for cx, turn, w, h in ((-30, -24, 12, 46), (30, 26, 12, 42), (-13, -9, 15, 74), (15, 11, 14, 62), (0, 2, 12, 40)):
        a.open(turn, (cx * 0.7, 2))
        a.solid("M%s 0L%s %sL0 %sL%s %sL%s 0Z" % tuple(num(v) for v in (-w * 0.8, -w, -h * 0.72, -h, w, -h * 0.72, w * 0.8)), c, edge=3, rim=3)
        a.fill("M%s 0L%s %sL0 %sL%s 0Z" % tuple(num(v) for v in (-w * 0.5, -w * 0.55, -h * 0.7, -h * 0.92, -w * 0.05)), WHITE, 0.45)
        a.close()
    a.close()


def tree(a, x, y, s, glow=0.8):
    """A fir with lights on it, for the evening."""
    fir(a, x, y, s)
    a.open(0, (x, y), s)
    for i, (dx, dy) in enumerate(((-22, -24), (2, -20), (24, -26), (-14, -48), (12, -52), (-8, -78), (8, -82))):
        c = ("#ffe36a", "#ff8fb8", "#8ff0e0")[i % 3]
        a.disc(dx, dy, 12, a.glow((c, 0, glow), (c, 1, 0)))
        a.disc(dx, dy, 4, light(c, 0.5))
    a.solid(star_path(0, -120, 12, 6, radius=2), "#ffd21f", edge=2.4, rim=2)
    a.close()


def pylon(a, x, y, h):
    a.shadow(x + 3, y, 26, 8, 0.34)
    for side in (-1, 1):
        a.line("M%s %sL%s %s" % tuple(num(v) for v in (x + side * 15, y, x, y - h)), "#8f2442", 9)
        a.line("M%s %sL%s %s" % tuple(num(v) for v in (x + side * 15, y - 1, x, y - h)), "#ffd9e6", 4.6)
    a.line("M%s %sh22" % (num(x - 11), num(y - h * 0.4)), "#8f2442", 6)
    a.line("M%s %sh44" % (num(x - 22), num(y - h)), "#8f2442", 11)
    a.line("M%s %sh44" % (num(x - 22), num(y - h - 1)), "#ff9dbd", 6)


def station(a, x, y, s):
    """The cable car's top station."""
    a.open(0, (x, y), s)
    a.shadow(2, 2, 74, 15, 0.38)
    a.solid("M-56 2V-66H56V2Z", "#ffd9e6", edge=4, rim=7, outline="#8f2442")
    a.fill("M-40 2V-48H16V2Z", a.down("#5a3a78", "#8a5a9a"))
    a.line("M-40 -48H16V0M-40 -48V0", "#8f2442", 4)
    a.solid(box_path(24, -46, 24, 22, 5), "#fff08a", edge=3.4, rim=3, outline="#8f2442")
    a.solid("M-72 -60C-60 -84 -40 -96 0 -98C40 -96 60 -84 72 -60C64 -52 56 -52 50 -60C42 -50 30 -50 24 -60C14 -50 4 -50 -4 -60C-14 -50 -24 -50 -32 -60C-42 -50 -52 -50 -58 -60C-64 -52 -68 -54 -72 -60Z", "#f7fcff", edge=3.6, rim=6, outline="#7fa3d6", shade=0.18)
    a.line("M-34 2L-46 20M6 2L18 20", "#8f2442", 6)
    a.close()


def slope(a, x, y, gates):
    """A slalom course with a ski track."""
    track = smooth_path([(x + (34 if i % 2 else -34) * 0.55, y - i * 46) for i in range(gates + 1)], closed=False)
    a.line(track, "#9cc0ea", 9, 0.6)
    a.line(track, WHITE, 4, 0.9)
    for i in range(gates):
        fx, fy, c = x + (34 if i % 2 else -34), y - i * 46, "#ff5f86" if i % 2 else "#35b8e8"
        a.shadow(fx + 3, fy, 10, 4, 0.3)
        a.line("M%s %sv-34" % (num(fx), num(fy)), dark(c, 0.4), 4)
        a.solid("M%s %sl20 7l-20 7Z" % (num(fx), num(fy - 36)), c, edge=2.2, rim=2)


def scoop_roof(a, x, y, r, c):
    """A roof of soft ice, swirled to a tip."""
    for i, (w, up) in enumerate(((1, 0), (0.76, 0.52), (0.5, 0.98))):
        cy = y - up * r
        d = "M%s %sC%s %s %s %s %s %sC%s %s %s %s %s %sC%s %s %s %s %s %sZ" % tuple(
            num(v)
            for v in (
                x - r * w * 1.12, cy, x - r * w * 1.2, cy - r * 0.5, x - r * w * 0.5, cy - r * 0.72, x, cy - r * 0.74,
                x + r * w * 0.6, cy - r * 0.7, x + r * w * 1.25, cy - r * 0.42, x + r * w * 1.12, cy,
                x + r * w * 0.5, cy + r * 0.26, x - r * w * 0.5, cy + r * 0.26, x - r * w * 1.12, cy,
            )
        )
        a.solid(d, c, edge=3.4, rim=r * 0.16 + 2, shade=0.3)
    a.solid("M%s %sC%s %s %s %s %s %sC%s %s %s %s %s %sZ" % tuple(num(v) for v in (x - r * 0.3, y - r * 1.5, x - r * 0.3, y - r * 1.9, x + r * 0.05, y - r * 2.0, x + r * 0.2, y - r * 2.15, x + r * 0.12, y - r * 1.85, x + r * 0.42, y - r * 1.75, x + r * 0.3, y - r * 1.5)), c, edge=3.4, rim=3)


def tower(a, x, y, w, h, c, flag):
    body = "M%s %sL%s %sH%sL%s %sZ" % tuple(num(v) for v in (x - w * 0.56, y, x - w / 2, y - h, x + w / 2, x + w * 0.56, y))

    def waffle():
        for i in range(-8, 14):
            for way in (-1, 1):
                a.line("M%s %sl%s %s" % tuple(num(v) for v in (x + i * 18 * way - 30 * way, y + 4, way * 120, -120)), "#d98f4a", 2.4, 0.42)

    a.solid(body, "#ffd59a", edge=4, rim=w * 0.13, outline="#8f3a5c", inside=waffle)
    for wy in [y - h + 34 + i * 50 for i in range(int((h - 40) // 50))]:
        a.disc(x, wy, 26, a.glow(("#fff3a0", 0, 0.6), ("#fff3a0", 1, 0)))
        a.solid("M%s %sv-15a8 9 0 0 1 16 0v15Z" % (num(x - 8), num(wy + 10)), "#fff08a", edge=3.2, rim=3, outline="#8f3a5c")
    a.solid(box_path(x - w * 0.64, y - h - 8, w * 1.28, 16, 8), "#fff6e3", edge=3.4, rim=4, outline="#8f3a5c")
    scoop_roof(a, x, y - h - 10, w * 0.55, c)
    top = y - h - 10 - w * 1.14
    a.line("M%s %sv-26" % (num(x), num(top + 4)), "#8f3a5c", 3.6)
    a.solid("M%s %sl%s 8l%s 8Z" % (num(x + 2), num(top - 22), num(26 * flag), num(-26 * flag)), "#ff5f86", edge=2.4, rim=2)


def palace(a, x, y):
    """The palace of ice cream. The portal is its gate."""
    a.shadow(x, y + 4, 270, 36, 0.4)
    tower(a, x - 84, y - 40, 46, 168, "#8fe3cf", -1)
    tower(a, x + 84, y - 40, 46, 168, "#ffe08a", 1)
    # The flag ends just below the edge of the map.
    tower(a, x, y - 60, 66, 150, "#ff9dc4", 1)
    a.solid("M%s %sV%sH%sV%sZ" % tuple(num(v) for v in (x - 146, y, y - 118, x + 146, y)), "#ffe2b4", edge=4, rim=9, outline="#8f3a5c")
    for i in range(-3, 4):
        a.solid(box_path(x + i * 42 - 15, y - 138, 30, 26, 7), ICES[i % 5], edge=3.4, rim=4)
    for side in (-1, 1):
        for wx, wy in ((118, -64),):
            a.solid(heart(x + side * wx, y + wy, 15), "#ff7fa8", edge=3, rim=3)
        tower(a, x + side * 164, y + 6, 58, 122, ("#c9a0f5", "#9fd8ff")[side > 0], side)
    drip = [(x - 150, y - 120)] + [(x - 150 + i * 25, y - (96 if i % 2 else 110)) for i in range(1, 12)] + [(x + 150, y - 120)]
    a.solid(smooth_path(drip, closed=False) + "Z", "#ff9dc4", edge=3, rim=3)


def aurora(a, world):
    """Curtains of light over the summit, made of rays."""
    for x, y, w, h, c, alpha in (
        (-640, 2770, 460, 130, "#7fffd0", 0.5), (-230, 2790, 430, 150, "#8ff0ff", 0.46), (230, 2780, 430, 150, "#8fffc0", 0.5), (640, 2790, 460, 130, "#ff9cf0", 0.42),
        (-430, 2740, 380, 100, "#ff9cf0", 0.3), (430, 2730, 380, 100, "#8fd8ff", 0.34),
    ):
        rays = 30
        for i in range(rays):
            t = (i + 0.5) / rays
            px, py = world.at(x + (t - 0.5) * w, y + 16 * math.sin(t * 7 + x) + 8 * math.sin(t * 17))
            high = h * (0.65 + 0.35 * math.sin(i * 2.4 + x) ** 2)
            strong = alpha * math.sin(t * math.pi) ** 0.8 * (0.7 + 0.3 * math.cos(i * 1.9))
            paint = a.down((c, 0, 0), (c, 0.7, round(strong * 0.6, 2)), (c, 0.92, round(strong, 2)), (c, 1, 0))
            a.fill("M%s %sh%sv%sh%sZ" % tuple(num(v) for v in (px, py - high, w / rays + 0.4, high, -w / rays - 0.4)), paint)


def holly(a, x, y, s):
    """A bush with snow on top."""
    a.open(0, (x, y), s)
    bush(a, 0, 0, 24, "#3c9a78", "#ff4f6e")
    a.solid("M-30 -26C-34 -40 -20 -44 -8 -42C0 -48 14 -44 20 -38C32 -36 34 -28 28 -24C20 -28 14 -18 6 -24C-2 -16 -12 -26 -18 -20C-24 -20 -28 -22 -30 -26Z", "#f7fcff", edge=2.6, rim=4, outline="#7fa3d6", shade=0.15)
    a.close()


def cocoa(a, x, y, s, c="#ff5f86"):
    """A cocoa stand."""
    a.open(0, (x, y), s)
    a.shadow(2, 2, 62, 13, 0.36)
    a.fill("M-42 0V-78H42V0Z", "#5a3048")
    for px in (-44, 44):
        a.line("M%d 0V-84" % px, "#7a4226", 9)
        a.line("M%d 0V-84" % (px - 1), "#e8ab66", 4.4)
    a.disc(0, -56, 40, a.glow(("#fff3a0", 0, 0.7), ("#fff3a0", 1, 0)))
    for cx, cup in ((-22, "#35b8e8"), (0, "#ffd21f"), (22, "#7ed04b")):
        a.solid(box_path(cx - 7, -52, 14, 14, 3), cup, edge=2.2, rim=2)
        a.disc(cx, -53, 7, "#fffaf0", 3.6)
    a.solid(box_path(-52, -40, 104, 42, 6), c, edge=3.6, rim=6, inside=lambda: [a.fill("M%d -44h13v50h-13Z" % i, "#fffaf0", 0.92) for i in (-46, -20, 6, 32)])
    a.solid("M-62 -76C-54 -98 -30 -108 0 -108C30 -108 54 -98 62 -76C56 -68 46 -68 42 -76C34 -66 22 -66 16 -76C8 -66 -8 -66 -16 -76C-22 -66 -34 -66 -42 -76C-46 -68 -56 -68 -62 -76Z", "#f7fcff", edge=3.6, rim=6, outline="#7fa3d6", shade=0.16)
    a.close()


def wafer_road(a, world, near):
    """A road of waffles between banks of snow, with a round waffle under every level node."""
    d = world.road() + "L%s %s" % tuple(num(v) for v in world.at(*world.portal))
    nodes = world.nodes()[:-1]
    a.open(0, (5, 9))
    a.line(d, "#3a2f7f", 104, 0.16)
    a.close()
    for width, c, size in ((104, "#a9c3ec", 78), (97, "#fbfeff", 75), (80, "#a8623a", 66.5), (73, "#f6cb8e", 63)):
        a.line(d, c, width)
        for x, y in nodes:
            near(y, 90, lambda: a.disc(x, 13, size, c, size * 0.73))
    for paint, shift in (("#c98a4e", 0), ("#fff0cf", 2.6)):
        a.line(d, paint, 73, 0.7 if shift == 0 else 0.6, 'stroke-dasharray="2.6 19.4" stroke-dashoffset="%s" style="stroke-linecap:butt"' % -shift)
    for across in (-22, 0, 22):
        line = [world.at(x + nx * across, y + ny * across) for x, y, nx, ny in along(world, 30)] + [world.at(across, world.portal[1])]
        a.line(smooth_path(line, closed=False), "#c98a4e", 2.6, 0.7)
    for x, y in nodes:
        near(y, 90, lambda: (a.disc(x, 13, 56, "#f6cb8e", 41), a.line(ellipse_path(x, 13, 55, 40), "#c98a4e", 2.6, 0.7), a.line(ellipse_path(x, 15, 54, 39), "#fff0cf", 2, 0.6)))


def peak():
    world, rng = PEAK, random.Random(12)
    # The colour of the snow on each ridge, from the woods in the morning to the summit at night.
    tones = ("#fff1ea", "#f6f6ff", "#e6f4ff", "#dcf3fb", "#dff6f4", "#d3ecfb", "#cfe3fc", "#d6defc", "#cfd0fa", "#bcbcf4", "#a9a8ec", "#9a94e2", "#8a80d6")
    step, count = 200, len(tones)

    def crest(k, x):
        return (k + 1) * step + 34 * math.sin(x / 150 + k * 2.1) + 15 * math.sin(x / 61 + k * 1.3)

    lakes = [(-452, 686, 340, 104), (640, 1010, 220, 62)]
    drifts = [(rng.uniform(-END, END), rng.uniform(0, 2560), rng.uniform(50, 130), rng.random() < 0.55) for _ in range(150)]
    glints = [(rng.uniform(-END, END), rng.uniform(0, 2560), rng.uniform(2, 5)) for _ in range(230)]
    stars = [(rng.uniform(-END, END), rng.uniform(2640, 2876), rng.uniform(0.9, 2.4)) for _ in range(150)]

    def lake(a, x, rx, ry):
        """Mint ice with the tracks of skates."""
        shore = lambda grow, down: smooth_path(
            [(x + math.cos(t) * (rx + grow) * (1 + 0.05 * math.sin(3 * t + x)), down + math.sin(t) * (ry + grow * 0.8) * (1 + 0.07 * math.cos(4 * t + x))) for t in (i * math.tau / 22 for i in range(22))]
        )
        for grow, down, c in ((16, 9, "#9cc0ea"), (14, 4, WHITE), (0, 4, "#5fb9b8"), (-3, 9, a.down("#9feee0", ("#7fdcdc", 0.5), "#a8f2e4"))):
            a.fill(shore(grow, down), c)
        a.add("<g %s>" % a.clip(shore(-3, 9)))
        for i in range(-3, 4):
            a.line("M%s %sl%s %s" % tuple(num(v) for v in (x + i * rx * 0.34 - 40, ry, 90, -2 * ry)), WHITE, 16 + i % 2 * 12, 0.2)
        tracks = random.Random(x)
        for _ in range(9):
            tx, ty, r = x + tracks.uniform(-0.7, 0.7) * rx, tracks.uniform(-0.6, 0.7) * ry, tracks.uniform(24, 60)
            a.line("M%s %sa%s %s 0 1 1 %s %s" % tuple(num(v) for v in (tx, ty, r, r * 0.34, r * 0.9, r * 0.3)), WHITE, 2.4, 0.7)
        a.close()

    gorge = [(-920, 1110), (-760, 1080), (-580, 1120), (-400, 1084), (-240, 1112), (-90, 1100), (70, 1122), (220, 1092), (380, 1126), (560, 1176), (740, 1150), (920, 1186)]

    def glacier(a):
        """A gorge of blue ice, with icicles on its far edge."""
        pts = [world.at(*p) for p in gorge]
        d = smooth_path(pts, closed=False)
        for width, c in ((104, "#8fb4e6"), (95, WHITE), (80, "#3f6fc4"), (70, "#2f56ac")):
            a.line(d, c, width)
        a.open(0, (0, 12))
        a.line(d, "#4f9ae6", 38)
        a.line(d, "#8fd8ff", 22)
        a.line(d, WHITE, 5, 0.8, 'stroke-dasharray="50 60 20 90"')
        a.close()
        for i in range(len(pts) - 1):
            for j in range(9):
                t = (j + 0.5) / 9
                x, y = (p + (q - p) * t for p, q in zip(pts[i], pts[i + 1]))
                h = 15 + (i * 7 + j * 5) % 17
                a.fill("M%s %sh12l-6 %sZ" % (num(x - 6), num(y - 40), num(h)), "#e9f8ff", 0.95)

    def draw(a, near, is_middle):
        top = world.height
        ground(a, world, ("#fff1ea", 0), ("#d8d0ff", 2500), ("#e8a0d8", 2610), ("#8a5fc8", 2690), ("#3f3a8c", 2790), ("#26265e", 2880))
        for x, y, r in stars:
            near(y, 6, lambda: a.disc(x, 0, r, WHITE, alpha=0.9), x)
        near(2800, 300, lambda: (a.open(0, (-world.at(0, 2800)[0], -world.at(0, 2800)[1])), aurora(a, world), a.close()))
        peaks = ((-800, 190, 170, "#bfe8dc"), (-610, 150, 130, "#ffc4dc"), (-420, 180, 176, "#ffe9b8"), (-270, 130, 112, "#bfe8dc"), (290, 150, 124, "#ffc4dc"), (440, 190, 180, "#bfe8dc"), (640, 150, 130, "#ffe9b8"), (810, 190, 172, "#ffc4dc"))
        for x, w, h, ice in peaks:
            near(2620, 300, lambda: cone_mountain(a, x, 10, w, h, ice, 0.5), x)
        for k in reversed(range(count)):
            if not near((k + 0.5) * step, 300):
                continue
            c, pts = tones[k], [world.at(x, crest(k, x)) for x in range(-920, 921, 40)]
            edge = smooth_path(pts, closed=False)
            for width in (52, 30, 14):
                a.line(edge, "#5a6ac0", width, 0.09)
            d = edge + "V%sH%dZ" % (num(top - k * step + 240), -SIDE - 60)
            a.fill(d, a.down((light(c, 0.5), 0), (c, 0.25), (mix(c, "#7f9ce0", 0.42), 1)))
            a.open(0, (0, 5))
            a.line(edge, WHITE, 8, 0.9)
            a.close()
        for x, y, r, is_light in drifts:
            tone = WHITE if is_light else "#8fa8e6"
            near(y, r, lambda: a.disc(x, 0, r, a.glow((tone, 0, 0.55 if is_light else 0.3), (tone, 1, 0)), r * 0.3), x)
        for x, y, r in glints:
            near(y, r, lambda: a.fill("M%s 0l%s %sl%s %sl%s %sl%s %sZ" % tuple(num(v) for v in (x - r, r, -r, r, r, -r, r, -r, -r)), WHITE, 0.95), x)
        for x, y, rx, ry in lakes:
            near(y, ry + 30, lambda: lake(a, x, rx, ry))
        glacier(a)
        near(2690, 340, lambda: a.disc(0, 0, 330, a.glow(("#fff0c8", 0, 0.75), ("#ffd0f0", 0.5, 0.3), ("#ffd0f0", 1, 0))), 0)
        if is_middle:
            wafer_road(a, world, near)
            bridge(a, world, 1040, 1160)
        things = [
            (fir, -236, 40, 1.15), (fir, -172, 18, 0.9), (fir, 236, 70, 1.1), (fir, 180, 30, 0.8), (snowman, -196, 150, 0.95),
            (chalet, 200, 250, 0.95), (fir, -248, 236, 1.0), (fir, -186, 300, 1.15), (fir, 262, 350, 1.0),
            (igloo, 214, 530, 0.85), (snowman, 244, 626, 0.85, "#35b8e8"), (fir, 216, 700, 0.9),
            (chalet, 232, 930, 0.95, "#7ed04b"), (fir, 180, 960, 0.8), (fir, -244, 872, 1.0), (cocoa, -176, 872, 0.8), (holly, 168, 470, 0.9), (holly, -160, 60, 0.9), (holly, 250, 820, 1.0), (holly, 172, 1700, 1.0), (holly, -170, 1960, 0.9),
            (crystals, 176, 1190, 0.9, "#9fa8ff"), (crystals, -212, 1180, 1.0, "#8fe3f0"),
            (fir, -250, 1290, 0.9), (station, 216, 1262, 0.85),
            (crystals, 216, 1820, 1.0, "#ff9dc4"), (pylon, 290, 1560, 100), (igloo, -214, 1880, 0.8),
            (tree, 212, 1960, 0.95), (chalet, -212, 2130, 0.95, "#a44be8"), (tree, -176, 2240, 0.8), (crystals, 206, 2110, 1.05, "#c9a0f5"),
            (chalet, 200, 2250, 0.85, "#ff9420"), (tree, 236, 2370, 1.0), (tree, -232, 2530, 1.05),
            (crystals, 130, 2374, 0.6, "#ff9dc4"),
            # Beside the road, for wide windows.
            (cocoa, -340, 850, 1.0, "#35b8e8"), (holly, -520, 40, 1.0), (holly, 660, 140, 1.0), (holly, -400, 260, 1.0), (holly, 460, 450, 1.0), (cocoa, 400, 890, 1.0), (holly, 700, 860, 1.0), (holly, -480, 1400, 1.0), (holly, 700, 1560, 1.0), (holly, -560, 1700, 1.0), (holly, 500, 1960, 1.0), (holly, -480, 2140, 1.0),
            (fir, -320, 80, 1.0), (fir, -420, 40, 1.2), (chalet, -560, 90, 1.05, "#35b8e8"), (fir, -680, 60, 1.0), (fir, -790, 130, 1.25),
            (snowman, -470, 210, 1.0, "#7ed04b"), (fir, -600, 270, 1.0), (fir, -730, 330, 1.1), (fir, -340, 330, 1.1), (igloo, -830, 420, 0.9),
            (fir, -480, 440, 0.95), (fir, -640, 480, 1.1), (fir, 330, 60, 1.2), (fir, 450, 130, 1.0), (igloo, 580, 90, 1.0), (fir, 720, 50, 1.2), (fir, 830, 150, 1.0),
            (fir, 380, 300, 1.1), (chalet, 520, 350, 1.05), (fir, 650, 290, 1.0), (snowman, 740, 380, 1.0), (fir, 330, 520, 0.9), (fir, 840, 470, 1.2),
            (fir, 430, 590, 1.1), (chalet, 620, 640, 1.0, "#ffb71f"), (fir, 740, 690, 1.15), (fir, 360, 800, 1.1), (snowman, 480, 820, 1.0, "#a44be8"), (fir, 840, 860, 1.0),
            (fir, -400, 860, 1.1), (fir, -560, 900, 1.0), (chalet, -700, 930, 1.0), (fir, -840, 880, 1.2),
            (crystals, -420, 1180, 1.0, "#c9a0f5"), (crystals, -700, 1190, 1.1), (fir, -560, 1290, 1.1), (igloo, -780, 1360, 1.0), (fir, -360, 1420, 1.1),
            (crystals, 420, 1040, 1.0), (crystals, 720, 1260, 1.1, "#ff9dc4"), (fir, 440, 1310, 1.0), (fir, 560, 1380, 1.2), (snowman, 820, 1420, 1.0),
            (fir, -470, 1580, 1.0), (chalet, -640, 1620, 1.0, "#ff9420"), (fir, -800, 1640, 1.2), (igloo, 480, 1620, 1.0), (fir, 640, 1700, 1.1), (chalet, 790, 1730, 1.0, "#7ed04b"),
            (crystals, -520, 1820, 1.0, "#9fa8ff"), (fir, -700, 1850, 1.1), (fir, 420, 1850, 1.0), (crystals, 580, 1880, 1.1, "#8fe3f0"),
            (tree, -380, 2000, 1.0), (tree, -600, 2060, 1.15), (chalet, -780, 2090, 1.0), (tree, 400, 2080, 1.1), (chalet, 560, 2110, 1.0, "#35b8e8"), (tree, 740, 2060, 1.15),
            (crystals, -450, 2240, 1.1, "#ff9dc4"), (tree, -680, 2280, 1.1), (snowman, 460, 2270, 1.0, "#a44be8"), (crystals, 650, 2290, 1.1, "#c9a0f5"), (tree, 820, 2330, 1.2),
            (tree, -370, 2440, 1.2), (crystals, -560, 2460, 1.0), (tree, -780, 2490, 1.1), (tree, 400, 2460, 1.1), (crystals, 540, 2480, 1.0, "#8fe3cf"), (tree, 700, 2500, 1.15),
        ]
        for i, (x, y, nx, ny) in enumerate(along(world, 236)):
            if 1000 < y < 1200 or y > 2200:
                continue
            side = -1 if x < 0 else 1
            things.append((lantern, x - 8 + nx * side * 66, y + ny * side * 66, 0.2 + 0.75 * y / top, "#ff5f86" if i % 2 else "#35b8e8"))
        near(1500, 400, lambda: slope(a, -214, 76, 6))
        near(2570, 420, lambda: (a.open(0, (0, -4), 0.92), palace(a, 0, 0), a.close()))
        place(a, near, things)
        near(1500, 500, lambda: [a.line("M%d 158L290 -160L250 -300" % x, "#5a4a78", 2.6, 0.85) for x in (206, 214)])
        dim_sides(a, world, 0.1)

    world.paint(draw)
    world.template(
        [
            alive("penguin", (-214, 690), (50, 58), "skate", (0.5, 0)),
            alive("penguin", (-250, 640), (44, 51), "skate", (0.5, 0), 0.8),
            alive("penguin", (-146, 1846), (40, 46), "hop", (0.5, 0), 0.8),
            alive("penguin", (232, 470), (46, 53), "hop", (0.5, 0), 0.9),
            alive("penguin", (-480, 700), (52, 60), "skate", (0.5, 0), 0.9),
            alive("penguin", (-620, 650), (46, 53), "skate", (0.5, 0), 0.7),
            alive("penguin", (600, 990), (48, 56), "skate", (0.5, 0), 0.8),
            alive("gondola", (250, 1501), (66, 84), "ride", (0.5, 1)),
            alive("sled", (-214, 1610), (66, 56), "sled", (0.5, 0)),
            smoke(229, 366),
            smoke(261, 1044, 0.8),
            smoke(-183, 2244, 0.9, "#E8D8FFB0"),
            *[alive("effects/soft-dot", (x, y), (size, size), "snow", speed=speed) for x, y, size, speed in ((-200, 190, 15, 0.9), (60, 330, 12, 1.2), (230, 560, 17, 1.0), (-120, 760, 14, 0.8), (150, 830, 12, 1.1), (-220, 1130, 15, 0.9), (40, 1290, 12, 1.2), (200, 1480, 16, 1.0), (-90, 1640, 13, 0.8), (220, 1790, 13, 1.1), (-200, 2010, 15, 0.9), (90, 2110, 13, 1.2), (-60, 2290, 12, 1.0), (210, 2460, 15, 0.8), (-500, 300, 16, 0.9), (600, 500, 16, 1.0), (-640, 1400, 16, 1.1), (560, 1560, 16, 0.8), (-560, 2160, 16, 1.0), (640, 2240, 16, 0.9))],
            *[alive("effects/twinkle", at, (size, size), "twinkle", speed=0.6 + i % 5 * 0.12) for i, (at, size) in enumerate((((-230, 2830), 18), ((-120, 2860), 14), ((232, 2846), 18), ((-640, 2840), 18), ((560, 2850), 18)))],
            *[alive("firework", at, (130, 130), "firework", speed=speed, colour=c) for at, speed, c in (((-190, 2800), 1, "#FFB0DA"), ((196, 2780), 0.8, "#A8FFE4"), ((-90, 2836), 0.66, "#FFF0A0"), ((-560, 2780), 0.9, "#FFF0A0"), ((520, 2800), 0.74, "#FFB0DA"))],
        ],
        clouds(world, [(300, 400, 230, 1), (-306, 1010, 250, 2), (312, 1760, 220, 2)]),
        # On the right, because most badges of events are on the left.
        sign=(184, 2504),
    )


def moving():
    def save(name, size, draw):
        a = Art(size, (size[0] * 2, size[1] * 2))
        draw(a)
        a.save("map/" + name)

    def penguin(a):
        a.shadow(52, 112, 36, 7, 0.35)
        for side in (-1, 1):
            a.solid(ellipse_path(52 + side * 14, 110, 12, 6), "#ff9420", edge=3, rim=2)
            a.solid("M%s 54C%s 62 %s 82 %s 88C%s 84 %s 70 %s 58Z" % tuple(num(52 + side * v) for v in (30, 46, 50, 42, 34, 30, 28)), "#3f4f9a", edge=3.4, rim=3)
        a.solid("M52 8C82 8 90 44 88 76C86 100 72 110 52 110C32 110 18 100 16 76C14 44 22 8 52 8Z", "#4a5fb0", edge=4.4, rim=8)
        a.solid("M52 38C60 28 80 32 78 54C84 84 70 104 52 104C34 104 20 84 26 54C24 32 44 28 52 38Z", "#fffaf4", edge=0, rim=5, shade=0.15)
        for side in (-1, 1):
            a.disc(52 + side * 13, 46, 5.6, "#2a1638")
            a.disc(51 + side * 13, 44, 2.1, WHITE)
            a.disc(52 + side * 20, 57, 5.4, "#ff9dbd", 3.8, 0.8)
        a.solid("M42 53H62L52 64Z", "#ff9420", edge=2.6, rim=2)
        a.solid("M18 66C36 78 68 78 86 66V78C68 88 36 88 18 78Z", "#ff5f86", edge=3.2, rim=3)
        a.solid("M66 76L82 104L68 106L58 80Z", "#ff5f86", edge=3.2, rim=3)

    def gondola(a):
        a.line("M66 4V42", "#5a4a78", 7)
        a.solid(ellipse_path(66, 8, 10, 6), "#ffd21f", edge=3.4, rim=2)
        a.solid("M24 44H108C122 44 126 54 126 66V140C126 154 118 162 104 162H28C14 162 6 154 6 140V66C6 54 10 44 24 44Z", "#ff7fa8", edge=5, rim=9, inside=lambda: a.fill("M0 120H132V170H0Z", "#fffaf0"))
        for x in (18, 70):
            a.solid(box_path(x, 62, 44, 44, 9), "#c9f2ff", edge=4, rim=4, outline="#8f2442")
        a.disc(40, 92, 13, "#e8a05a")
        a.disc(92, 92, 13, "#fff6ee")
        for x in (40, 92):
            a.disc(x - 5, 90, 2.3, "#2a1638")
            a.disc(x + 5, 90, 2.3, "#2a1638")
        a.solid(star_path(66, 140, 13, 7, radius=2), "#ffd21f", edge=3, rim=2)

    def sled(a):
        """A bear on a sled."""
        a.shadow(66, 106, 56, 8, 0.3)
        a.line("M14 92C6 104 20 108 30 108H118", "#8f2442", 7)
        a.solid(box_path(18, 82, 100, 15, 7), "#ffb71f", edge=4, rim=4, outline="#8a4a1a")
        a.solid("M44 84C40 54 92 54 90 84Z", "#ff5f86", edge=4, rim=6)
        for x in (48, 84):
            a.solid(ellipse_path(x, 18, 10), "#c9824a", edge=4, rim=3)
        a.solid(ellipse_path(66, 38, 27, 25), "#d9965a", edge=4.4, rim=7)
        a.disc(66, 47, 12, "#ffe2c0", 9)
        a.disc(66, 42, 4.6, "#5a2a20", 3.6)
        for x in (54, 78):
            a.disc(x, 34, 3.8, "#2a1638")
        a.solid("M40 58C54 66 78 66 92 58V68C78 76 54 76 40 68Z", "#35b8e8", edge=3.4, rim=3)
        a.line("M92 62C104 56 112 62 122 54", "#35b8e8", 8)

    def firework(a):
        for ring, length, width in ((118, 44, 7), (66, 26, 5)):
            for i in range(14):
                t = i * math.tau / 14 + ring
                x, y = math.cos(t), math.sin(t)
                a.line("M%s %sL%s %s" % tuple(num(130 + v) for v in (x * (ring - length), y * (ring - length), x * ring, y * ring)), WHITE, width, 0.75)
                a.disc(130 + x * ring, 130 + y * ring, width * 0.9, WHITE)

    save("penguin", (52, 60), penguin)
    save("gondola", (66, 84), gondola)
    save("sled", (66, 56), sled)
    save("firework", (130, 130), firework)


def write():
    moving()
    peak()
