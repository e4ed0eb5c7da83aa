"""Sights beside the roads of the map. x and y are the centre of the lower edge."""
import math
import random
from brush import *
from ui import heart


def surfboards(a, x, y, s):
    a.open(0, (x, y), s)
    a.shadow(8, 2, 52, 12, 0.35)
    for bx, turn, c, stripe in ((-24, -9, "#35b8e8", "#fffaf0"), (22, 10, "#ffb71f", "#ff5f86"), (0, 1, "#ff7fa8", "#fffaf0")):
        a.open(turn, (bx, 2))
        d = "M0 -98C14 -74 15 -34 9 0H-9C-15 -34 -14 -74 0 -98Z"
        a.solid(d, c, edge=3, rim=4, inside=lambda: (a.fill("M-3 -100h6V4h-6Z", stripe), a.fill("M-20 -44h40v9h-40Z", stripe, 0.8)))
        a.close()
    a.close()


def lifeguard(a, x, y, s):
    """A lifeguard's chair with a lifebuoy."""
    a.open(0, (x, y), s)
    a.shadow(6, 2, 50, 12, 0.38)
    for x0, x1 in ((-30, -18), (30, 18)):
        a.line("M%d 2L%d -66" % (x0, x1), "#8f2442", 11)
        a.line("M%d 0L%d -66" % (x0, x1), "#fffaf0", 6)
    for ry, w in ((-16, 27), (-34, 24), (-52, 21)):
        a.line("M%d %dH%d" % (-w, ry, w), "#8f2442", 8)
        a.line("M%d %dH%d" % (-w, ry - 1, w), "#fffaf0", 4)
    a.solid(box_path(-27, -76, 54, 14, 5), "#ff4f6e", edge=3.5, rim=4)
    a.solid(box_path(-24, -116, 48, 42, 7), "#fffaf0", edge=3.5, rim=5, outline="#8f2442")
    a.line("M0 -116V-160", "#8f2442", 4)
    a.solid("M2 -162C14 -168 22 -154 36 -160V-138C22 -132 14 -146 2 -140Z", "#ff4f6e", edge=2.5, rim=3)
    a.line(ellipse_path(0, -95, 11), "#8f2442", 10)
    a.line(ellipse_path(0, -95, 11), "#ff7f95", 6)
    a.line(ellipse_path(0, -95, 11), WHITE, 6, 1, 'stroke-dasharray="9 8.3" style="stroke-linecap:butt"')
    a.close()


def beach_bar(a, x, y, s):
    """A beach bar with a roof of palm leaves."""
    a.open(0, (x, y), s)
    a.shadow(4, 2, 86, 17, 0.42)
    a.fill("M-56 0V-74H56V0Z", "#6b3a5c")
    for px in (-60, 60):
        a.line("M%d 0V-82" % px, "#7a4226", 12)
        a.line("M%d 0V-82" % (px - 1), "#c98a4a", 6)
    for i, c in enumerate(("#ff5f7f", "#ffd21f", "#7ed04b", "#ff9420", "#35b8e8")):
        a.solid(box_path(-43 + i * 19, -62, 10, 20, 3), c, edge=2, rim=2)
    a.solid(box_path(-70, -40, 140, 42, 5), "#e8ab66", edge=3.5, rim=5)
    for i in range(-56, 70, 18):
        a.line("M%d -34V-2" % i, "#a8683a", 2.4, 0.6)
    a.solid(box_path(-76, -48, 152, 13, 6), "#ffd9a0", edge=3.5, rim=3)
    a.solid("M-96 -74C-66 -104 -30 -126 0 -128C30 -126 66 -104 96 -74C86 -64 76 -66 68 -76C60 -62 48 -64 40 -76C32 -62 18 -62 10 -76C2 -62 -12 -62 -18 -76C-26 -62 -40 -62 -46 -76C-54 -62 -66 -64 -70 -76C-78 -66 -88 -64 -96 -74Z", "#e0a848", edge=4, rim=6)
    for i in range(-5, 6):
        a.line("M%d -120Q%d -100 %d -80" % (i * 4, i * 11, i * 17), "#b37a24", 2.4, 0.6)
    # A coconut with a straw.
    a.solid(ellipse_path(46, -56, 11, 10), "#a8683a", edge=2.5, rim=3)
    a.disc(46, -61, 8, "#fffaf0", 3.5)
    a.line("M46 -62L55 -78", "#ff5f86", 3)
    a.close()


def dune_grass(a, x, y, s, c="#8fb85a"):
    a.open(0, (x, y), s)
    a.shadow(4, 2, 30, 7, 0.25)
    for i in range(11):
        t = (i - 5) / 5
        a.line("M%s 1Q%s %s %s %s" % tuple(num(v) for v in (t * 12, t * 16, -22, t * 34, -34 + abs(t) * 16)), dark(c, 0.3) if i % 2 else c, 4)
    a.close()


def bucket(a, x, y, c="#ff5f86"):
    a.shadow(x + 3, y, 14, 5, 0.3)
    a.line("M%s %sa9 9 0 0 1 18 0" % (num(x - 9), num(y - 15)), dark(c, 0.5), 2.4)
    a.solid("M%s %sh20l-3 17h-14Z" % (num(x - 10), num(y - 16)), c, edge=2.4, rim=3)



def reef(a, x, y, s, rng):
    """Corals below the water, with a few fish."""
    a.open(0, (x, y), s, alpha=0.62)
    a.disc(0, 6, 74, "#0f7fae", 30, 0.55)
    for _ in range(9):
        cx, cy, r = rng.uniform(-54, 54), rng.uniform(-12, 18), rng.uniform(7, 15)
        a.disc(cx, cy, r, rng.choice(("#e66fa0", "#f2a04a", "#b07be0", "#3fb58f")), r * 0.66, 0.8)
        a.disc(cx - r * 0.2, cy - r * 0.22, r * 0.55, "#ffe0d0", r * 0.3, 0.35)
    a.close()
    for _ in range(5):
        fx, fy = x + rng.uniform(-60, 60) * s, y + rng.uniform(-30, 22) * s
        a.fill("M%s %sq9 -7 18 0l6 -5v10l-6 -5q-9 7 -18 0Z" % (num(fx), num(fy)), rng.choice(("#ffb13f", "#ff7f6a", "#fff0a0")), 0.85)


def carousel(a, x, y, s):
    a.open(0, (x, y), s)
    a.shadow(2, 6, 100, 24, 0.42)
    a.solid(ellipse_path(0, 0, 84, 20), "#ffd28a", edge=4, rim=6)
    a.solid("M-26 -4V-78H26V-4Z", "#ffd9e6", edge=3, rim=6, outline="#8f2442", inside=lambda: [a.solid(heart(hx, -44, 8), "#ff5f86", edge=0, rim=0) for hx in (-12, 12)])
    for hx, hy, c in ((-56, -8, "#fffaf0"), (52, -10, "#ffe08a"), (-20, 4, "#c9e8ff"), (26, 4, "#ffd0e0")):
        a.line("M%d %dV-80" % (hx, hy + 2), "#b3742a", 5)
        a.line("M%d %dV-80" % (hx - 1, hy + 2), "#ffd21f", 2.4)
        a.open(0, (hx, hy - 18), 0.86)
        horse = "M-20 4C-22 -8 -8 -10 4 -9C8 -20 14 -24 20 -22L26 -14L20 -11C17 -6 16 2 12 6L14 16H8L5 8H-8L-12 16H-18Z"
        a.solid(horse, c, edge=3, rim=3, outline="#8f2442")
        a.line("M6 -11C8 -19 12 -23 17 -23", "#ff5f86", 4)
        a.solid(box_path(-8, -10, 12, 8, 3), "#35b8e8", edge=1.5, rim=1)
        a.close()
    roof = "M-92 -76C-60 -96 -24 -112 0 -142C24 -112 60 -96 92 -76C80 -64 66 -64 56 -76C44 -62 28 -62 18 -76C8 -62 -8 -62 -18 -76C-28 -62 -44 -62 -56 -76C-66 -64 -80 -64 -92 -76Z"

    def stripes():
        for side in (-1, 1):
            a.fill("M0 -146C%d -110 %d -92 %d -58H%dC%d -94 %d -108 0 -146Z" % (side * 8, side * 24, side * 37, side * 74, side * 56, side * 22), "#fffaf0")

    a.solid(roof, "#35b8e8", edge=4, rim=7, inside=stripes)
    for i in range(-4, 5):
        a.disc(i * 19, -76 - (4 - abs(i)) * 1.6, 4, "#fff3a0")
    a.solid(star_path(0, -150, 15, 8, radius=3), "#ffd21f", edge=3, rim=3)
    a.close()


def cart(a, x, y, s, c="#ff5f86"):
    """A popcorn cart."""
    a.open(0, (x, y), s)
    a.shadow(2, 2, 48, 11, 0.4)
    a.solid(box_path(-32, -82, 64, 46, 6), "#fff3c4", edge=3.5, rim=5, outline=dark(c, 0.5))
    rng = random.Random(3)
    for _ in range(26):
        a.disc(rng.uniform(-24, 24), rng.uniform(-62, -42), 5, rng.choice(("#fffaf0", "#ffe9a0", "#fff3c4")))
    a.solid(box_path(-36, -40, 72, 32, 5), c, edge=3.5, rim=5, inside=lambda: [a.fill("M%d -44h9v40h-9Z" % i, "#fffaf0", 0.9) for i in (-27, -5, 17)])
    a.solid("M-42 -80C-34 -98 34 -98 42 -80Z", c, edge=3.5, rim=5)
    for wx in (-20, 20):
        a.solid(ellipse_path(wx, -4, 11), "#ffd21f", edge=3.5, rim=3, outline="#7a4412")
    a.close()


def flowerbed(a, x, y, w, colours=("#ff7fa8", "#ffffff", "#ffd21f", "#c48cf0")):
    rng = random.Random(x * 3 + w)
    a.shadow(x, y + 4, w * 0.62, 12, 0.3)
    a.solid(ellipse_path(x, y, w / 2, w * 0.15 + 5), "#3f9f4c", edge=2.5, rim=4)
    for _ in range(w // 3):
        t, r = rng.uniform(0, math.tau), math.sqrt(rng.random()) * 0.9
        fx, fy = x + math.cos(t) * r * w / 2, y - 4 + math.sin(t) * r * (w * 0.15 + 3)
        c = rng.choice(colours)
        a.disc(fx, fy, 5.2, dark(c, 0.2), alpha=0.7)
        a.disc(fx - 0.6, fy - 1, 4.4, c)
        a.disc(fx - 0.6, fy - 1, 1.6, "#ffb71f" if c != "#ffd21f" else "#c9741c")


def lantern(a, x, y, glow=0.55, c="#ff5f86"):
    """A candy cane with a lantern."""
    a.disc(x + 12, y - 52, 20 + glow * 46, a.glow(("#fff3a8", 0, glow), ("#ffd98a", 0.5, glow * 0.4), ("#ffd98a", 1, 0)))
    a.shadow(x + 3, y, 15, 5, 0.35)
    d = "M%s %sv-56a9 9 0 0 1 18 0v3" % (num(x - 6), num(y))
    a.line(d, dark(c, 0.55), 9.5)
    a.line(d, "#fffaf0", 6)
    a.line(d, c, 6, 1, 'stroke-dasharray="6 7" style="stroke-linecap:butt"')
    a.solid("M%s %sh14l3 15h-20Z" % (num(x + 5), num(y - 55)), "#fff08a", edge=2.6, rim=3, outline="#7a4412")


def hives(a, x, y, s):
    a.open(0, (x, y), s)
    a.shadow(2, 2, 58, 12, 0.36)
    for hx, hs in ((-28, 0.86), (24, 1.0)):
        a.open(0, (hx, 0), hs)
        a.line("M-16 0V-12M16 0V-12", "#7a4226", 7)
        for i, w in enumerate((25, 27, 24, 18, 10)):
            a.solid(box_path(-w, -26 - i * 11, w * 2, 14, 7), "#ffc93a", edge=2.6, rim=3, outline="#a8641c")
        a.disc(0, -26, 6.5, "#6b3a1c")
        a.close()
    a.close()


def picnic(a, x, y, s):
    a.open(0, (x, y), s)
    d = round_path([(-62, 0), (-34, -34), (62, -30), (40, 8)], 5)
    a.shadow(2, -8, 66, 22, 0.28)
    a.solid(d, "#fffaf0", edge=2.6, rim=0, outline="#c8497c")
    a.add("<g %s>" % a.clip(d))
    for i in range(-5, 6):
        a.line("M%d 12L%d -40" % (i * 22 - 8, i * 22 + 20), "#ff7fa8", 8, 0.5)
    for i in range(4):
        a.line("M-70 %dL70 %d" % (2 - i * 13, 6 - i * 13), "#ff7fa8", 6, 0.5)
    a.close()
    a.solid("M-30 -16V-34H-2V-16C-8 -11 -24 -11 -30 -16Z", "#fff3dc", edge=2.6, rim=3, outline="#8a4a2a", inside=lambda: a.fill("M-34 -28h40v6h-40Z", "#ff5f86"))
    a.solid(ellipse_path(-16, -34, 14, 5), "#ffb3cd", edge=2.4, rim=2, outline="#8a4a2a")
    a.disc(-16, -39, 4.5, "#f5324f")
    a.solid(box_path(14, -30, 30, 20, 5), "#d9944a", edge=2.8, rim=3)
    a.line("M18 -30a11 11 0 0 1 22 0", "#8a4a1f", 3.4)
    a.close()


def cone_mountain(a, x, y, w, h, ice, far):
    """A mountain of waffle with a cap of ice cream. `far` fades its colours, from 0 to 1."""
    tone = lambda c: mix(c, "#b06fc0", far)
    d = smooth_path([(x - w, y + 60), (x - w * 0.62, y - h * 0.3), (x - w * 0.28, y - h * 0.72), (x, y - h), (x + w * 0.3, y - h * 0.7), (x + w * 0.66, y - h * 0.26), (x + w, y + 60)])
    a.fill(d, a.down(tone("#e8b878"), tone("#b87a8a")))
    a.add("<g %s>" % a.clip(d))
    for i in range(-12, 13):
        a.line("M%s %sl%s %sM%s %sl%s %s" % tuple(num(v) for v in (x + i * 26, y + 70, h * 0.55, -h * 1.2, x + i * 26, y + 70, -h * 0.55, -h * 1.2)), tone("#a8684f"), 2.4, 0.35)
    cap = [(x - w, y - h * 1.2), (x + w, y - h * 1.2), (x + w, y - h * 0.52)]
    cap += [(x + w * (0.5 - i * 0.2), y - h * (0.5 if i % 2 else 0.36)) for i in range(6)] + [(x - w, y - h * 0.52)]
    a.fill(smooth_path(cap), a.down(tone(light(ice, 0.6)), tone(ice)))
    a.line(smooth_path([(x - w * 0.1, y - h * 0.98), (x - w * 0.26, y - h * 0.76), (x - w * 0.42, y - h * 0.58)], closed=False), WHITE, 7, 0.5)
    a.close()
    a.line(d, tone("#8a4a78"), 3.5, 0.6)
