"""What players get: the four mystery boxes, diamond shards and the hearts that tell of lives."""
from brush import *
from ui import gift, heart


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

    a = Art((64, 64), (128, 128))
    a.shadow(64, 118, 36, 7)
    a.open(-14, (0, 0), 1, (64, 64))
    gem(a, 64, 66, 50)
    a.close()
    for x, y, r in ((22, 30, 13), (108, 88, 9)):
        a.fill(star_path(x, y, r, r * 0.2, 4, 1), "#fffbe0")
    a.save("rewards/diamond-shard")

    # Over the picture of what may be used for a while without limit.
    a = Art((40, 26), (80, 52))
    loop = "M40 26C32 10 10 9 10 26C10 43 32 42 40 26C48 10 70 9 70 26C70 43 48 42 40 26Z"
    a.line(loop, "#7a1f4e", 18)
    a.line(loop, a.down("#ffffff", "#ffe9a8"), 9)
    a.save("rewards/infinity")

    # A life that a lost level takes.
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
