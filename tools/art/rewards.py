"""Rewards: the four mystery boxes and the diamond with its shards. Also the broken heart of a lost life."""
import re

from brush import *
from ui import coin, gift, gift_body, gift_lid, heart


def gem(a, cx, cy, r, colour="#3fd2f5"):
    """A cut diamond, seen from the front."""
    p = lambda x, y: "%s %s" % (num(cx + x * r), num(cy + y * r))
    outline = "M%sL%sL%sL%sL%sZ" % tuple(p(*q) for q in ((-0.6, -0.8), (0.6, -0.8), (1, -0.25), (0, 1), (-1, -0.25)))

    def facets():
        a.fill("M%sL%sL%sZ" % (p(-0.42, -0.25), p(0.42, -0.25), p(0, 1)), light(colour, 0.55))
        a.fill("M%sL%sL%sZ" % (p(0.42, -0.25), p(1, -0.25), p(0, 1)), dark(colour, 0.22))
        a.fill("M%sL%sL%sL%sZ" % (p(-0.6, -0.8), p(-0.05, -0.8), p(-0.42, -0.25), p(-1, -0.25)), WHITE, 0.55)
        a.fill("M%sL%sL%sZ" % (p(0.05, -0.8), p(0.42, -0.25), p(-0.42, -0.25)), WHITE, 0.8)

    a.solid(outline, colour, edge=r * 0.13, rim=0, inside=facets)


def star_badge(a, colour):
    a.solid(ellipse_path(64, 86, 19), colour, edge=4, rim=4)
    a.fill(star_path(64, 86, 14, 6.5, 5, 2), "#fffdf0")


# Outlines of the diamond's shards, as fractions of its radius. TWO has only the left one; `diamond` builds the right one
# along the same crack.
TWO = ["M-1.5 -1.5H0.12L-0.14 -0.5L0.16 -0.1L-0.1 0.4L0.02 1.5H-1.5Z"]
SIX = [
    "M-1.5 -1.5H-0.3L-0.42 -0.66L-0.3 -0.25L-0.62 -0.16L-1.5 -0.2Z",
    "M-0.3 -1.5H0.3L0.38 -0.7L0.28 -0.25L0 -0.16L-0.3 -0.25L-0.42 -0.66Z",
    "M0.3 -1.5H1.5V-0.2L0.62 -0.16L0.28 -0.25L0.38 -0.7Z",
    "M-1.5 -0.2L-0.62 -0.16L-0.3 -0.25L-0.34 0.1L-0.26 0.42L-0.5 1.5H-1.5Z",
    "M-0.3 -0.25L0 -0.16L0.28 -0.25L0.36 0.12L0.24 0.42L0 1.5H-0.5L-0.26 0.42L-0.34 0.1Z",
    "M1.5 -0.2L0.62 -0.16L0.28 -0.25L0.36 0.12L0.24 0.42L0 1.5H1.5Z",
]


def scaled(path, cx, cy, r):
    """Converts a path of fractions to coordinates."""
    out, is_x = [], True
    for word in re.findall(r"[A-Z]|-?[0-9.]+", path):
        if word.isalpha():
            out.append(word)
            is_x = word != "V"
        else:
            out.append(" " + num((cx if is_x else cy) + float(word) * r))
            is_x = not is_x
    return "".join(out)


def diamond():
    """The complete diamond, its empty outline, and each shard in its position."""
    size, box, place = (200, 200), (400, 400), (200, 206, 170)
    cx, cy, r = place
    outline = scaled("M-0.6 -0.8L0.6 -0.8L1 -0.25L0 1L-1 -0.25Z", *place)
    for name, cuts in (("two", TWO), ("six", SIX)):
        a = Art(size, box)
        a.fill(outline, "#8a6a9a", 0.28)
        a.add("<g %s>" % a.clip(outline))
        for cut in cuts:
            a.line(scaled(cut, *place), "#6d4a86", 6, 0.4, 'stroke-dasharray="12 14"')
        a.close()
        a.line(outline, "#6d4a86", 8, 0.55, 'stroke-dasharray="18 16"')
        a.save("rewards/diamond-%s-empty" % name)
        if name == "two":
            cuts = [TWO[0], TWO[0].replace("H-1.5Z", "H1.5Z").replace("M-1.5 -1.5H0.12", "M1.5 -1.5H0.12")]
        for i, cut in enumerate(cuts):
            a = Art(size, box)
            a.add("<g %s>" % a.clip(scaled(cut, *place)))
            gem(a, cx, cy, r)
            a.add("<g %s>" % a.clip(outline))
            a.line(scaled(cut, *place), "#1d6fa8", 9, 0.8)
            a.close()
            a.close()
            a.save("rewards/diamond-%s-%d" % (name, i + 1))


def write():
    for name, box, ribbon in (
        ("bronze", "#d98a4e", "#7ad9c8"),
        ("silver", "#b4c4dc", "#ff6f9d"),
        ("gold", "#ffbf1f", "#a45cf0"),
        ("diamond", "#8e5be8", "#5fd8ff"),
    ):
        a = Art((84, 84), (128, 128))
        gift(a, box, ribbon)
        if name == "diamond":
            gem(a, 64, 84, 23)
        else:
            star_badge(a, dark(box, 0.12))
        a.save("rewards/mystery-" + name)

        # Box and lid as separate pictures for the opening animation. Both cover the same area, so that they align.
        a = Art((262, 262), (128, 128))
        gift_body(a, box, ribbon)
        a.add("<g %s>" % a.clip(box_path(18, 54, 92, 60, 9)))
        a.fill("M18 54H110V63H18Z", dark(box, 0.7), 0.8)
        a.close()
        if name == "diamond":
            gem(a, 64, 88, 21)
        else:
            star_badge(a, dark(box, 0.12))
        a.save("rewards/box-" + name)
        a = Art((262, 262), (128, 128))
        gift_lid(a, box, ribbon)
        a.save("rewards/lid-" + name)
    a = Art((64, 64), (128, 128))
    a.shadow(64, 118, 36, 7)
    a.open(-14, (0, 0), 1, (64, 64))
    gem(a, 64, 66, 50)
    a.close()
    for x, y, r in ((22, 30, 13), (108, 88, 9)):
        a.fill(star_path(x, y, r, r * 0.2, 4, 1), "#fffbe0")
    a.save("rewards/diamond-shard")

    diamond()

    a = Art((96, 96), (100, 100))
    coin(a, 50, 50, 45)
    a.save("rewards/coin")

    # The badge of rewards that can be used without limit for some time.
    a = Art((40, 26), (80, 52))
    loop = "M40 26C32 10 10 9 10 26C10 43 32 42 40 26C48 10 70 9 70 26C70 43 48 42 40 26Z"
    a.line(loop, "#7a1f4e", 18)
    a.line(loop, a.down("#ffffff", "#ffe9a8"), 9)
    a.save("rewards/infinity")

    # The broken heart of a lost life.
    a = Art((64, 56), (116, 102))
    whole = heart(58, 52, 43)
    crack = "M58 -10L58 12L50 34L65 46L51 62L63 74L58 110"
    for side in (-1, 1):
        a.open(side * 7, (side * 2.5, 0), 1, (58, 94))
        a.add("<g %s>" % a.clip(crack + ("L-20 110L-20 -10Z" if side < 0 else "L140 110L140 -10Z")))
        a.solid(whole, "#ff3d63", edge=5)
        if side < 0:
            a.shine(36, 35, 11, 6.5, -40)
        a.add("<g %s>" % a.clip(whole))
        a.line(crack, dark("#ff3d63", 0.5), 6)
        a.close()
        a.close()
        a.close()
    a.save("rewards/lives-broken")
