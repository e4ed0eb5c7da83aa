"""Small shapes for particles and lights. Most are white, so that the game can tint them."""
import math
from brush import *


# A juice splat: fingers with drops at their ends, as direction, distance of the drop from the centre, and radius of the
# drop.
FINGERS = ((2, 66, 9), (44, 58, 6.5), (88, 70, 10), (131, 59, 7), (172, 68, 9.5), (214, 57, 6), (255, 69, 9), (304, 63, 7.5))


def splat_shape(a, paint, grow=0):
    points = []
    for turn in range(0, 360, 5):
        r = 41 + grow
        for at, length, drop in FINGERS:
            away = (turn - at + 180) % 360 - 180
            r += (length - 44) * math.exp(-((away / (drop * 1.15)) ** 2))
        points.append((80 + r * math.cos(math.radians(turn)), 80 + r * math.sin(math.radians(turn))))
    a.fill(smooth_path(points), paint)
    for at, length, drop in FINGERS:
        at = math.radians(at)
        a.disc(80 + length * math.cos(at), 80 + length * math.sin(at), drop + grow * 0.5, paint)


def splat(a):
    # The game tints this white sprite; grey areas become darker.
    deep = "#bfc2da"
    for x, y, r in ((147, 45, 6), (21, 117, 7), (106, 152, 5), (39, 15, 5)):
        a.disc(x, y, r, deep)
        a.disc(x - 0.8, y - 1.2, r * 0.8, WHITE)
    splat_shape(a, deep)
    a.open(at=(-1.5, -2.4))
    splat_shape(a, WHITE, -2.5)
    a.close()


def splat_shine(a):
    """The white highlight of the splat, which isn't tinted."""
    a.line("M50 66C54 55 62 48 73 45", WHITE, 8, 0.9)
    a.disc(47, 78, 4, WHITE, alpha=0.9)
    for x, y, length in ((58, 11, 3), (141, 76, 3), (9, 86, 3), (75, 146, 3.4), (111, 25, 2.4)):
        a.disc(x, y, length, WHITE, length * 0.7, 0.85, -35)


def write():
    def save(name, size, draw):
        a = Art((size, size) if isinstance(size, int) else size)
        draw(a)
        a.save("effects/" + name)

    save("dot", 16, lambda a: a.disc(8, 8, 7.5, WHITE))
    save(
        "soft-dot", 32, lambda a: a.disc(16, 16, 16, a.glow((WHITE, 0, 1), (WHITE, 0.4, 0.6), (WHITE, 1, 0)))
    )
    save("star", 28, lambda a: a.fill(star_path(14, 15, 13, 7, radius=3), WHITE))
    save(
        "twinkle",
        36,
        lambda a: (
            a.disc(18, 18, 14, a.glow((WHITE, 0, 0.6), (WHITE, 1, 0))),
            a.fill(star_path(18, 18, 18, 2.6, 4, 1), WHITE),
        ),
    )
    save(
        "ring",
        128,
        lambda a: (
            a.line(ellipse_path(64, 64, 54), WHITE, 16, 0.25),
            a.line(ellipse_path(64, 64, 55), WHITE, 8, 0.5),
            a.line(ellipse_path(64, 64, 57), WHITE, 3.5),
        ),
    )
    save(
        "burst",
        160,
        lambda a: (
            a.disc(80, 80, 78, a.glow((WHITE, 0, 0.95), (WHITE, 0.5, 0.5), (WHITE, 1, 0))),
            a.fill(star_path(80, 80, 78, 34, 12, 4), WHITE, 0.55),
        ),
    )
    save(
        "streak",
        (96, 12),
        lambda a: a.fill(
            "M0 6C40 0 84 0 92 3C97 5 97 7 92 9C84 12 40 12 0 6Z",
            a.down((WHITE, 0, 0), (WHITE, 1, 1), x=1, y=0),
        ),
    )
    save(
        "beam",
        (128, 48),
        lambda a: (
            a.add(
                '<rect width="128" height="48" fill="%s"/>'
                % a.down(
                    (WHITE, 0, 0), (WHITE, 0.35, 0.45), (WHITE, 0.5, 1), (WHITE, 0.65, 0.45), (WHITE, 1, 0)
                )
            )
        ),
    )
    save(
        "snow-crumb",
        20,
        lambda a: a.solid(
            round_path([(3, 9), (9, 2), (17, 6), (18, 14), (10, 18), (4, 15)], 3),
            "#d9f4ff",
            edge=0,
            rim=3,
            shade=0.15,
        ),
    )
    for name, colour in (
        ("crumb", "#e5a057"),
        ("crumb-chocolate", CHOCOLATE),
        ("ice-shard", "#bfeaff"),
        ("jelly-bit", PINK),
    ):
        save(
            name,
            18,
            lambda a: a.solid(
                round_path([(3, 8), (9, 2), (16, 6), (15, 14), (7, 16)], 3), colour, edge=1.5, rim=2
            ),
        )
    save(
        "splinter",
        (28, 12),
        lambda a: a.solid(
            round_path([(2, 6), (9, 2), (26, 4), (20, 10), (8, 9)], 1.5), "#e5a057", edge=1.5, rim=2
        ),
    )
    save(
        "drop",
        (18, 24),
        lambda a: (
            a.fill("M9 1C10 8 17 11 17 16C17 20 13 23 9 23C5 23 1 20 1 16C1 11 8 8 9 1Z", WHITE, 0.92),
            a.disc(6, 16, 2, "#c9d8f0", 3, 0.6),
        ),
    )
    save("splat", 160, splat)
    save("splat-shine", 160, splat_shine)
    save(
        "bubble",
        32,
        lambda a: (
            a.disc(16, 16, 14, a.glow((WHITE, 0, 0.05), (WHITE, 0.7, 0.15), (WHITE, 1, 0.6))),
            a.line(ellipse_path(16, 16, 14), WHITE, 1.6, 0.9),
            a.disc(11, 10, 4, WHITE, 2.4, 0.95, -35),
        ),
    )
    save(
        "smoke",
        64,
        lambda a: [
            a.disc(x, y, r, a.glow((WHITE, 0, 0.75), (WHITE, 0.6, 0.45), (WHITE, 1, 0)))
            for x, y, r in ((24, 36, 22), (40, 38, 22), (32, 24, 22))
        ],
    )
