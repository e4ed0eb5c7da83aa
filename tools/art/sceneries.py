"""The backgrounds of the levels of each world, and of the title. Each is a panorama: the middle, which all windows
show, and a picture on each side for wide windows."""
import math
import random
from backgrounds import bunting, cloud, palm, sun, truck
from brush import *
from obstacles import cone
from peak import chalet, crystals, holly, igloo, palace, snowman, tree
from pieces import SHAPES
from sights import *
from ui import heart
from worlds import *

# Additional height of the middle picture, which narrow windows show above and below the usual 960.
ABOVE, BELOW = 120, 120


class Panorama:
    """Draws the panorama with x = 0 in the middle and y = 0 at the upper edge of the screen."""

    def __init__(self, name, draw):
        for part, left, width, above, below in (("", -W // 2, W, ABOVE, BELOW), ("-left", -END, SIDE, 0, 0), ("-right", W // 2, SIDE, 0, 0)):
            self.left, self.right, self.is_middle = left, left + width, not part
            self.art = Art((width, S + above + below))
            self.art.open(0, (-left, above))
            draw(self.art, self)
            self.art.close()
            self.art.save("%sbackgrounds/%s%s" % (part and "sides/", name, part))

    def rect(self, y, height, paint):
        self.art.add('<rect x="%d" y="%s" width="%d" height="%s" fill="%s"/>' % (-END, num(y), 2 * END, num(height), paint))

    def place(self, things, reach=190):
        """Draws the items from back to front, and skips those outside of this picture."""
        for thing, x, y, *more in sorted(things, key=lambda t: t[2]):
            if self.left - reach < x < self.right + reach:
                thing(self.art, x, y, *more)


def deck(a, back, front, half, top, fascia, seam, draw=None):
    """The stage, open to the front, with its floor in perspective."""
    floor = "M%s %sH%sL%s %sH%sZ" % tuple(num(v) for v in (-half, back, half, half * 1.1, front, -half * 1.1))
    a.disc(0, front + 26, half * 1.2, a.glow(("#3a0f3f", 0, 0.4), ("#3a0f3f", 0.8, 0.3), ("#3a0f3f", 1, 0)), 24)
    a.fill(floor, a.down(*top))
    a.add("<g %s>" % a.clip(floor))
    if draw:
        draw()
    else:
        for i in range(-30, 31):
            for shift, c, width in ((0, seam, 2), (2, "#fff0cf", 1.4)):
                a.line("M%s %sL%s %s" % tuple(num(v) for v in (i * half / 14 + shift, back, i * half / 14 * 1.5 + shift, front)), c, width, 0.7)
    a.close()
    a.line("M%s %sH%s" % (num(-half), num(back), num(half)), seam, 3)
    a.fill(box_path(-half * 1.1 - 4, front - 4, half * 2.2 + 8, 24, 6), a.down(*fascia))
    a.fill(box_path(-half * 1.1 - 4, front - 4, half * 2.2 + 8, 6, 3), WHITE, 0.5)
    a.line(box_path(-half * 1.1 - 4, front - 4, half * 2.2 + 8, 24, 6), seam, 2.5)


def post(a, x, y, high, c, top=None):
    """A pole for the bunting."""
    a.shadow(x + 4, y, 20, 6, 0.35)
    a.line("M%s %sV%s" % (num(x), num(y), num(high)), dark(c, 0.5), 13)
    a.line("M%s %sV%s" % (num(x), num(y), num(high)), WHITE, 8)
    a.line("M%s %sV%s" % (num(x), num(y), num(high)), c, 8, 1, 'stroke-dasharray="9 9" style="stroke-linecap:butt"')
    a.solid(ellipse_path(x, high - 6, 12), top or "#ffd21f", edge=3.4, rim=4)


def flags(a):
    bunting(a, -432, 432, 68, 18, 24)


def sparkles(a, rng, count, low, high, tone="#ffffff", alpha=0.9):
    for _ in range(count):
        x, y, r = rng.uniform(-END, END), rng.uniform(low, high), rng.uniform(2, 5)
        a.fill("M%s %sl%s %sl%s %sl%s %sl%s %sZ" % tuple(num(v) for v in (x - r, y, r, -r, r, r, -r, r, -r, -r)), tone, alpha)


def sea(a, p, y, h):
    p.rect(y, h, a.down("#2aa9dd", ("#37c6d8", 0.5), "#8cecdf"))
    rng = random.Random(7)
    for i in range(84):
        yy, x, w = y + 5 + (i / 84) ** 1.2 * (h - 10), rng.uniform(-END, END), rng.uniform(12, 46)
        a.line("M%s %sq%s -3 %s 0" % (num(x), num(yy), num(w / 2), num(w)), WHITE, 1.6, 0.55)


def sailboat(a, x, y, s, c="#ff5f86"):
    a.open(0, (x, y), s)
    a.disc(0, 2, 40, WHITE, 4, 0.6)
    a.line("M0 0V-62", "#7a4226", 4)
    a.solid("M3 -60C22 -44 32 -28 34 -12H3Z", "#fffaf0", edge=2.4, rim=3, outline="#8f2442")
    a.solid("M-3 -52C-16 -38 -24 -24 -26 -12H-3Z", c, edge=2.4, rim=3)
    a.solid("M-34 -9H36C33 2 24 6 14 6H-14C-24 6 -31 2 -34 -9Z", "#f2455c", edge=2.8, rim=3)
    a.close()


def beach(a, p):
    p.rect(-ABOVE, 420, a.down("#2fa9f0", ("#38b4f4", 0.28), ("#7fd6ff", 0.7), "#d8f6ff"))
    sun(a, 172, 92, 34)
    for x, y, s, alpha in ((-244, 62, 1.0, 1), (-20, 118, 0.72, 0.9), (150, 162, 0.6, 0.8), (-560, 96, 1.2, 1), (-820, 40, 1.0, 0.9), (-420, 170, 0.7, 0.8), (420, 60, 1.1, 1), (640, 140, 0.9, 0.9), (770, 34, 1.2, 1)):
        cloud(a, x, y, s, alpha)
    a.fill(smooth_path([(-900, 214), (-760, 190), (-620, 222), (-460, 236), (-270, 230), (-180, 209), (-50, 236), (80, 236), (300, 236), (480, 222), (600, 198), (720, 216), (900, 206)], closed=False) + "V250H-900Z", "#69b99a", 0.9)
    sea(a, p, 234, 62)
    p.place([(sailboat, -300, 254, 0.5, "#ffd21f"), (sailboat, 300, 258, 0.62)])
    coast = [(-900, 296), (-700, 284), (-520, 300), (-270, 292), (-90, 284), (20, 288), (190, 282), (270, 284), (460, 296), (680, 284), (900, 292)]
    edge = smooth_path(coast, closed=False)
    a.fill(edge + "V420H-900Z", "#fff6dc")
    a.open(0, (0, 5))
    a.fill(edge + "V%dH-900Z" % (S + BELOW), a.down("#ffe9b8", ("#ffdc9a", 0.2), "#f8c888"))
    a.close()
    rng = random.Random(3)
    for _ in range(40):
        x, y, r = rng.uniform(-END, END), rng.uniform(440, S + 60), rng.uniform(60, 150)
        c = rng.choice(("#fff3cf", "#e9b173"))
        a.disc(x, y, r, a.glow((c, 0, 0.45), (c, 1, 0)), r * 0.26)
    for _ in range(420):
        y = rng.uniform(312, S + BELOW - 8)
        a.disc(rng.uniform(-END, END), y, rng.uniform(1, 2.4), "#d99a55", alpha=0.4)
    p.place(
        [
            (hut, -640, 332, 0.62, "#35b8e8"), (hut, -590, 336, 0.62, "#ff7fa8"), (hut, 560, 336, 0.62, "#7ed04b"), (hut, 612, 332, 0.62, "#ffb71f"),
            (palm, -500, 340, 0.8, -1), (palm, -760, 338, 0.9), (palm, 500, 344, 0.85), (palm, 760, 340, 0.9, -1), (umbrella, 700, 360, 0.6, "#ff5f86"), (surfboards, 670, 396, 0.7),
        ]
    )
    p.place([(palm, 200, 352, 1.25), (palm, -248, 348, 0.95, -1)])
    deck(a, 330, 400, 392, ("#f6cf95", "#efc180"), ("#d98e3d", "#b5692a"), "#b5773a")
    p.place([(post, -432, 398, 66, "#ff5f86"), (post, 432, 398, 66, "#ff5f86")])
    if not p.is_middle:
        flags(a)
    p.place(
        [
            (umbrella, -470, 560, 1.15, "#ff5f86"), (palm, -700, 600, 1.5, -1), (castle, -590, 700, 1.2), (ball, -420, 690), (dune_grass, -800, 700, 1.5), (umbrella, -740, 850, 1.4, "#35b8e8"), (bucket, -500, 800), (dune_grass, -430, 930, 1.5),
            (beach_bar, 640, 590, 1.25), (umbrella, 480, 640, 1.2, "#ffb71f", "#c9f2ff"), (palm, 800, 690, 1.6), (lifeguard, 450, 860, 1.3), (umbrella, 680, 880, 1.4, "#a44be8", "#fff0a0"), (dune_grass, 560, 930, 1.4), (ball, 536, 772), (bucket, 780, 900, "#ffb71f"),
            (dune_grass, -330, 500, 1.0), (dune_grass, 330, 520, 1.0), (bucket, 320, 760, "#35b8e8"), (dune_grass, -336, 830, 1.2),
        ]
    )
    for x, y, c in ((-234, 892, "#ff9dbd"), (224, 918, "#fff6e3"), (-330, 660, "#b9a0f0"), (340, 620, "#ffb35a"), (-620, 930, "#fff6e3"), (796, 816, "#ff9dbd")):
        a.solid(star_path(x, y, 15, 8, radius=5), c, edge=2, rim=3)


def big_wheel(a, x, y, s):
    """The stand of the Ferris wheel. The wheel is a separate picture, because it turns."""
    a.open(0, (x, y), s)
    a.shadow(0, 2, 84, 12, 0.3)
    for side in (-1, 1):
        a.line("M0 -214L%d 0" % (side * 58), "#8f2442", 13)
        a.line("M0 -214L%d 0" % (side * 58), "#ff9dbd", 7.5)
    a.solid(box_path(-74, -10, 148, 20, 7), "#ffd28a", edge=3, rim=4)
    a.close()


def fair(a, p):
    """The fair among the berry hills."""
    p.rect(-ABOVE, 420, a.down("#7aa8f5", ("#a5c4ff", 0.4), ("#ffd9ec", 0.8), "#fff0dc"))
    for x, y, s, alpha in ((-170, 62, 0.95, 0.95), (20, 128, 0.7, 0.85), (230, 50, 0.9, 0.95), (-600, 70, 1.2, 0.95), (-820, 150, 0.8, 0.85), (470, 130, 0.8, 0.85), (660, 50, 1.2, 0.95)):
        cloud(a, x, y, s, alpha)
    for low, c, amp, shift in ((214, "#c9b8f0", 20, 0), (244, "#b8dcb8", 24, 2), (270, "#a9dc9a", 16, 4)):
        crest = [(x, low - amp * math.sin(x / 130 + shift) - amp * 0.4 * math.sin(x / 47 + shift)) for x in range(-900, 901, 45)]
        d = smooth_path(crest, closed=False)
        a.fill(d + "V420H-900Z", a.down(light(c, 0.25), c))
        a.line(d, light(c, 0.7), 3.5, 0.7)
        if low == 244:
            a.add("<g %s>" % a.clip(d + "V420H-900Z"))
            for i in range(-26, 27):
                a.line("M%s 190Q%s 250 %s 330" % (num(i * 34), num(i * 37), num(i * 46)), "#f0a8c8", 6, 0.5, 'stroke-dasharray="1 9"')
            a.close()
    p.rect(318, S + BELOW - 318, a.down("#cdf0a4", ("#b2e48e", 0.22), "#8bd281"))
    a.fill(smooth_path([(x, 312 + 8 * math.sin(x / 90)) for x in range(-900, 901, 60)], closed=False) + "V360H-900Z", "#cdf0a4")
    rng = random.Random(11)
    for _ in range(300):
        x, y = rng.uniform(-END, END), rng.uniform(330, S + BELOW - 10)
        a.line("M%s %sq2 -8 -2 -12m2 12q1 -7 6 -10" % (num(x), num(y)), "#5fb466", 2, 0.45)
    for _ in range(96):
        x, y, r = rng.uniform(-END, END), rng.uniform(436, S + BELOW - 10), rng.uniform(3, 5)
        c = rng.choice(("#fff6e3", "#ff9dbd", "#ffe27a"))
        for i in range(5):
            t = math.radians(i * 72)
            a.disc(x + r * math.cos(t), y + r * math.sin(t), r * 0.72, c, alpha=0.9)
        a.disc(x, y, r * 0.6, "#f7b23a")
    p.place(
        [
            (big_wheel, 196, 330, 0.86), (tent, -214, 330, 0.66, "#ff5f86"), (tent, -110, 322, 0.5, "#ffb71f"), (tent, 70, 322, 0.46, "#35b8e8"), (berry_house, 300, 336, 0.66), (mill, -330, 330, 0.72),
            (blossom, -420, 334, 0.7), (tent, -520, 336, 0.8, "#35b8e8"), (carousel, -650, 346, 0.85), (blossom, -780, 340, 0.8), (tent, -850, 360, 0.8, "#a44be8"),
            (blossom, 400, 336, 0.7), (tent, 500, 340, 0.8, "#ff5f86"), (berry_house, 610, 346, 0.8), (tent, 730, 350, 0.85, "#ffb71f"), (blossom, 830, 352, 0.9),
        ]
    )

    def checks():
        for row in range(3):
            y0, y1 = 332 + row * row * 7 + row * 14, 332 + (row + 1) * (row + 1) * 7 + (row + 1) * 14
            for i in range(-13, 13):
                if (i + row) % 2:
                    f0, f1 = 34 * (1 + (y0 - 332) / 160), 34 * (1 + (y1 - 332) / 160)
                    a.fill("M%s %sH%sL%s %sH%sZ" % tuple(num(v) for v in (i * f0, y0, (i + 1) * f0, (i + 1) * f1, y1, i * f1)), "#ffc2d6", 0.85)

    deck(a, 332, 400, 392, ("#fff3e2", "#ffe6d2"), ("#ff8fb4", "#d95c8c"), "#c8497c", checks)
    p.place([(post, -432, 398, 66, "#a44be8"), (post, 432, 398, 66, "#a44be8")])
    if not p.is_middle:
        flags(a)
    p.place(
        [
            (cart, -480, 560, 1.3), (blossom, -650, 600, 1.4), (flowerbed, -520, 660, 150), (mushroom, -780, 680, 1.4, "#ff5f86"), (berries, -430, 780, 1.3, "#ff4f6e"), (hay, -640, 800, 1.35), (picnic, -760, 900, 1.4), (flowerbed, -480, 920, 160, ("#ff9dbd", "#ffffff", "#ff5f86")),
            (berry_house, 640, 600, 1.4), (cart, 480, 640, 1.3, "#35b8e8"), (mushroom, 790, 660, 1.5), (flowerbed, 580, 720, 150), (hives, 460, 830, 1.3), (blossom, 760, 870, 1.5, "#d9a0f0"), (berries, 664, 926, 1.4, "#6f7cf0"),
            (mushroom, -330, 520, 0.9), (mushroom, 334, 560, 0.9, "#ff5f86"), (flowerbed, 330, 860, 80), (berries, -330, 880, 0.8, "#ff4f6e"),
        ]
    )


def frost(a, p):
    """A snowy village below mountains of ice cream."""
    p.rect(-ABOVE, 440, a.down("#5f8fe8", ("#86b6fb", 0.4), ("#cfe6ff", 0.78), "#ffe6f2"))
    for x, y, s, alpha in ((-240, 56, 0.85, 0.9), (30, 120, 0.65, 0.8), (-640, 80, 1.1, 0.9), (520, 60, 1.1, 0.9), (740, 150, 0.8, 0.8)):
        cloud(a, x, y, s, alpha)
    peaks = ((-820, 190, 150, "#ffc4dc"), (-620, 170, 120, "#ffe9b8"), (-430, 200, 170, "#bfe8dc"), (-220, 170, 136, "#ffc4dc"), (-40, 130, 96, "#ffe9b8"), (210, 190, 158, "#bfe8dc"), (400, 160, 120, "#ffc4dc"), (600, 200, 172, "#ffe9b8"), (810, 180, 140, "#bfe8dc"))
    for x, w, h, ice in peaks:
        if p.left - w < x < p.right + w:
            cone_mountain(a, x, 260, w, h, ice, 0.12)
    p.rect(200, 140, a.down(("#e8f2ff", 0, 0), ("#e8f2ff", 0.55, 0.75), ("#f2f8ff", 1, 1)))
    for low, c in ((286, "#e3eefc"), (312, "#f1f7ff")):
        d = smooth_path([(x, low - 12 * math.sin(x / 120 + low) - 5 * math.sin(x / 43)) for x in range(-900, 901, 45)], closed=False)
        a.fill(d + "V420H-900Z", a.down(WHITE, c))
        a.line(d, "#a9c3ec", 3, 0.6)
    p.rect(338, S + BELOW - 338, a.down("#f1f7ff", ("#dfecfd", 0.25), "#b9d0f4"))
    rng = random.Random(5)
    for _ in range(70):
        x, y, r = rng.uniform(-END, END), rng.uniform(440, S + 70), rng.uniform(60, 150)
        c = rng.choice((WHITE, "#8fa8e6"))
        a.disc(x, y, r, a.glow((c, 0, 0.7 if c == WHITE else 0.3), (c, 1, 0)), r * 0.24)
    sparkles(a, rng, 150, 430, S + 90)
    p.place(
        [
            (fir, -250, 326, 0.8), (fir, -196, 318, 0.6), (chalet, 214, 330, 0.8), (fir, 282, 330, 0.75), (fir, 140, 318, 0.55), (chalet, -330, 334, 0.8, "#35b8e8"), (fir, 350, 330, 0.8),
            (fir, -430, 332, 0.85), (igloo, -540, 340, 0.8), (fir, -640, 336, 0.9), (chalet, -740, 344, 0.9, "#ffb71f"), (fir, -830, 344, 0.95),
            (fir, 440, 336, 0.85), (chalet, 540, 342, 0.9, "#a44be8"), (fir, 640, 338, 0.9), (igloo, 740, 346, 0.85), (fir, 840, 348, 1.0),
        ]
    )

    def waffle():
        for i in range(-30, 31):
            a.line("M%s 330L%s 402" % (num(i * 28), num(i * 42)), "#c98a4e", 2.4, 0.7)
        for y in (343, 361, 383):
            a.line("M-500 %dH500" % y, "#c98a4e", 2.4, 0.7)
            a.line("M-500 %dH500" % (y + 2), "#fff0cf", 1.6, 0.6)

    deck(a, 332, 400, 392, ("#f6d09a", "#f0bf80"), ("#f7fcff", "#a9c9f0"), "#7fa3d6", waffle)
    # Snow lies over the edge of the stage, and icicles hang from it.
    drip = [(-440, 392)] + [(-440 + i * 22, 416 if i % 2 else 405) for i in range(1, 40)] + [(440, 392)]
    a.solid(smooth_path(drip, closed=False) + "Z", "#f9fdff", edge=2.6, rim=3, outline="#7fa3d6", shade=0.12)
    p.place([(post, -432, 398, 66, "#35b8e8"), (post, 432, 398, 66, "#35b8e8")])
    if not p.is_middle:
        flags(a)
    p.place(
        [
            (fir, -470, 580, 1.5), (snowman, -600, 640, 1.5), (fir, -800, 620, 1.7), (crystals, -720, 760, 1.5), (holly, -440, 760, 1.5), (igloo, -580, 880, 1.6), (fir, -820, 930, 1.8), (holly, -440, 930, 1.6),
            (tree, 480, 600, 1.5), (chalet, 660, 640, 1.6, "#ff7fa8"), (fir, 820, 700, 1.8), (snowman, 500, 810, 1.5, "#35b8e8"), (holly, 640, 850, 1.5), (crystals, 760, 910, 1.6, "#ff9dc4"), (holly, 470, 940, 1.5),
            (holly, -330, 520, 0.9), (holly, 334, 540, 0.9), (crystals, 330, 850, 0.7), (crystals, -334, 700, 0.7, "#c9a0f5"),
        ]
    )


def splash(a, p):
    p.rect(-ABOVE, S + ABOVE + BELOW, a.down("#2fa9f0", ("#7fdcff", 0.5), "#fff3d0"))
    for i in range(24):
        t, k = math.radians(i * 15), math.radians(3.8)
        a.fill("M0 560L%s %sL%s %sZ" % tuple(num(v) for v in (1400 * math.cos(t - k), 560 + 1400 * math.sin(t - k), 1400 * math.cos(t + k), 560 + 1400 * math.sin(t + k))), WHITE, 0.16)
    a.disc(0, 560, 330, a.glow((WHITE, 0, 0.9), (WHITE, 1, 0)))
    for x, y, s, alpha in ((-300, 90, 1.5, 1), (130, 60, 1.2, 1), (110, 420, 1.1, 0.8), (-290, 480, 1.0, 0.8), (296, 250, 0.9, 0.9), (-374, 300, 0.8, 0.9), (-700, 160, 1.7, 1), (-560, 420, 1.1, 0.85), (-850, 520, 1.2, 0.8), (480, 130, 1.5, 1), (700, 330, 1.3, 0.9), (560, 520, 1.0, 0.8)):
        cloud(a, x, y, s, alpha)
    sea(a, p, 770, 60)
    p.place([(sailboat, -480, 800, 1.1), (sailboat, -780, 790, 0.8, "#ffd21f"), (sailboat, 520, 796, 1.0, "#ffd21f"), (lighthouse, 730, 806, 1.0), (islet, -640, 806, 0.8)])
    coast = smooth_path([(-900, 816), (-720, 828), (-540, 816), (-380, 812), (-270, 822), (-120, 812), (60, 818), (270, 806), (380, 806), (560, 822), (740, 812), (900, 820)], closed=False)
    a.fill(coast + "V%dH-900Z" % (S + BELOW), a.down("#fff0c8", "#ffd08a"))
    p.place([(palm, -332, 850, 1.15), (palm, 340, 852, 1.2, -1), (palm, -210, 880, 1.9, -1), (palm, 210, 890, 2.0)], 300)
    p.place(
        [
            (hut, -560, 872, 1.2, "#ff7fa8"), (hut, -664, 878, 1.2, "#35b8e8"), (umbrella, -460, 930, 1.3, "#ffb71f"), (palm, -800, 900, 1.8), (castle, -620, 946, 1.0),
            (umbrella, 480, 916, 1.4, "#ff5f86"), (beach_bar, 640, 900, 1.3), (palm, 810, 910, 1.9, -1), (ball, 560, 940), (surfboards, 740, 948, 1.1),
        ]
    )
    if not p.is_middle:
        return
    a.open(0, (-220, 600), 1.2)
    truck(a)
    a.close()
    for name, x, y, s, t in (("red", -248, 560, 0.72, -24), ("ylw", -178, 466, 0.66, -14), ("prp", -86, 418, 0.66, -6), ("blu", 12, 418, 0.68, 2), ("grn", 104, 466, 0.66, 12), ("org", 166, 560, 0.72, 20)):
        a.open(t, (x, y), s, (64, 64))
        SHAPES[name](a)
        a.close()


def write():
    save_template("../ui/title-sides", sides("backgrounds/splash"))
    Panorama("level-pier", beach)
    Panorama("level-hills", fair)
    Panorama("level-peak", frost)
    Panorama("splash", splash)
    a = Art((W, 84))
    a.open(0, (W / 2, -62))
    flags(a)
    a.close()
    a.save("backgrounds/level-bunting")
