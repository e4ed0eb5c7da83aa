"""Small white shapes for particles and lights; the game gives them their colour."""
import math
from brush import *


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
    save(
        "crumb",
        18,
        lambda a: a.solid(
            round_path([(3, 8), (9, 2), (16, 6), (15, 14), (7, 16)], 3), "#e5a057", edge=1.5, rim=2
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
    save(
        "splat",
        64,
        lambda a: a.fill(
            smooth_path(
                [
                    (32 + r * math.cos(i * math.pi / 9), 32 + r * math.sin(i * math.pi / 9))
                    for i, r in enumerate(
                        (29, 18, 24, 17, 31, 18, 22, 16, 28, 17, 30, 18, 23, 16, 27, 17, 31, 18)
                    )
                ]
            ),
            WHITE,
        ),
    )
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
    save("petal", (20, 14), lambda a: a.fill("M1 7C6 -1 15 0 19 7C15 14 6 15 1 7Z", WHITE))
