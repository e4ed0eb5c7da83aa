"""The characters. All share one rig: each part has the same size and joint for all of them, and faces are composed
from common eyes and mouths."""
import math
from brush import *
from obstacles import cone

INK = "#43204a"


def part(who, name, size, joint, draw):
    """`draw` uses the joint as its origin."""
    a = Art(size)
    a.open(0, joint)
    draw(a)
    a.close()
    a.save("characters/%s/%s" % (who, name))


def limb(a, length, width, sleeve, skin, cut):
    """An arm or leg, hanging down from its joint."""
    d = box_path(-width / 2, -width / 2, width, length + width / 2, width / 2)
    a.solid(d, skin, edge=2.4, rim=3, shade=0.2, outline=mix(skin, "#7a2f3a", 0.6))
    if sleeve:
        a.solid(
            box_path(-width / 2 - 1, -width / 2 - 1, width + 2, cut + width / 2, width * 0.45),
            sleeve,
            edge=2.4,
            rim=3,
        )


def body(a, cloth, pattern=None):
    d = "M-17 -42C-10 -47 10 -47 17 -42C25 -32 30 -10 28 2C26 10 -26 10 -28 2C-30 -10 -25 -32 -17 -42Z"
    a.solid(d, cloth, edge=2.6, rim=5, inside=pattern and (lambda: pattern(a)))


def stripes(colour):
    def draw(a):
        for y in (-36, -22, -8, 6):
            a.line("M-32 %dQ0 %d 32 %d" % (y, y + 6, y), colour, 6)

    return draw


def dots(colour):
    def draw(a):
        for i in range(14):
            a.disc(-24 + (i % 5) * 12 + (i // 5 % 2) * 6, -34 + (i // 5) * 15, 2.8, colour)

    return draw


def apron(a):
    a.fill("M-12 -46H12L15 -22C24 -16 24 0 22 12H-22C-24 0 -24 -16 -15 -22Z", "#fffaf0")
    a.line("M-12 -46L-15 -22C-24 -16 -24 0 -22 12M12 -46L15 -22C24 -16 24 0 22 12", "#f0a8bf", 2)
    a.open(0, (-8, -24), 0.13)
    cone(a)
    a.close()


def dungarees(a):
    a.fill("M-34 -18H-14V-36H14V-18H34V14H-34Z", "#4d8fe0")
    a.line("M-13 -36V-46M13 -36V-46", "#4d8fe0", 6)
    for x in (-11, 11):
        a.disc(x, -32, 2.6, "#ffd21f")
    a.line("M-9 -20H9V-10H-9Z", "#2f62ad", 1.8)


def face(a, colour, width=42, height=35):
    d = "M0 %sC%s %s %s %s %s -32C%s -8 %s 0 0 0C%s 0 %s -8 %s -32C%s %s %s %s 0 %sZ" % tuple(
        num(v)
        for v in (
            -height * 2,
            width * 0.62,
            -height * 2,
            width,
            -height * 1.6,
            width,
            width * 1.02,
            width * 0.6,
            -width * 0.6,
            -width * 1.02,
            -width,
            -width,
            -height * 1.6,
            -width * 0.62,
            -height * 2,
            -height * 2,
        )
    )
    a.solid(d, colour, edge=2.6, rim=6, lit=0.5, shade=0.2, outline=mix(colour, "#7a2f3a", 0.6))


def cheeks(a, colour="#ff6f8f"):
    for s in (-1, 1):
        a.disc(s * 29, -20, 7, colour, 4.5, 0.45)


def pair(draw):
    def both(a):
        for s in (1, -1):
            a.open(0, scale=(s, 1))
            draw(a)
            a.close()

    return both


def muzzle(a, colour, nose):
    a.disc(0, -17, 18, colour, 13)
    a.solid("M-6 -27C-6 -31 6 -31 6 -27C6 -23 2 -21 0 -21C-2 -21 -6 -23 -6 -27Z", nose, edge=1.4, rim=2)


def girl(a):
    hair = "#b5552f"
    pair(lambda a: a.solid(ellipse_path(43, -54, 15), hair, edge=2.6, rim=5))(a)
    pair(lambda a: a.solid(ellipse_path(32, -46, 6), "#ff5f8f", edge=2, rim=2))(a)
    a.solid(
        "M0 -82C30 -82 48 -62 46 -32C45 -14 34 -4 24 -4H-24C-34 -4 -45 -14 -46 -32C-48 -62 -30 -82 0 -82Z",
        hair,
        edge=2.6,
        rim=6,
    )
    face(a, "#ffd5b5", 38, 33)
    cheeks(a)
    a.solid(
        "M-39 -34C-42 -62 -24 -76 0 -76C24 -76 42 -62 39 -34C35 -42 30 -49 24 -53C10 -44 -14 -44 -27 -54C-33 -49 -37 -42 -39 -34Z",
        hair,
        edge=2.4,
        rim=5,
    )
    # The paper hat.
    a.solid(
        "M-32 -68C-30 -88 -16 -99 0 -99C16 -99 30 -88 32 -68C20 -76 -20 -76 -32 -68Z",
        "#fffaf0",
        edge=2.6,
        rim=5,
        outline="#c8497c",
    )
    a.solid("M-35 -63C-22 -74 22 -74 35 -63L33 -75C20 -84 -20 -84 -33 -75Z", "#ff5f8f", edge=2.4, rim=3)
    a.solid(ellipse_path(0, -98, 6), "#f0243f", edge=2, rim=3)


def bear(a):
    def ear(a):
        a.solid(ellipse_path(30, -64, 14), "#b5743f", edge=2.6, rim=4)
        a.disc(30, -63, 8, "#ffc9a0")

    pair(ear)(a)
    face(a, "#c9874c", 43, 35)
    muzzle(a, "#ffe6c4", INK)
    cheeks(a)


def bunny(a):
    def ear(a):
        a.open(10, (17, -62))
        a.solid(
            "M-10 4C-14 -16 -10 -42 0 -44C10 -42 14 -16 10 4Z", "#fff3f6", edge=2.6, rim=4, outline="#a8698f"
        )
        a.fill("M-5 0C-8 -14 -5 -34 0 -35C5 -34 8 -14 5 0Z", "#ffb0c8")
        a.close()

    pair(ear)(a)
    face(a, "#fff3f6", 41, 34)
    muzzle(a, "#ffffff", "#ff7fa8")
    cheeks(a)


def cat(a):
    def ear(a):
        a.solid(round_path([(12, -62), (38, -88), (42, -44)], 6), "#ffa83f", edge=2.6, rim=4)
        a.fill(round_path([(21, -62), (35, -77), (37, -52)], 4), "#ffc9c0")

    pair(ear)(a)
    face(a, "#ffb24a", 43, 34)
    for x, h in ((-9, 10), (0, 15), (9, 10)):
        a.line("M%d -66V%d" % (x, -66 + h), "#d9741f", 4.5)
    muzzle(a, "#fff3dc", "#ff6f8f")
    pair(lambda a: a.line("M22 -18L44 -22M22 -14L43 -11", "#fff8ec", 1.8))(a)
    cheeks(a)


def frog(a):
    face(a, "#7bdc55", 47, 31)
    pair(lambda a: a.solid(ellipse_path(19, -62, 17), "#7bdc55", edge=2.6, rim=5, shade=0.2))(a)
    a.fill(ellipse_path(0, -42, 33, 12), "#7bdc55")
    a.disc(0, -14, 32, "#d2f7a8", 11, 0.8)
    pair(lambda a: a.disc(3, -27, 1.6, "#3d8a2a"))(a)
    cheeks(a)


# Character: head, body, skin, sleeve, length of the sleeve, shoe.
CAST = {
    "seller": (girl, lambda a: body(a, "#ff7fa8", apron), "#ffd5b5", "#ff7fa8", 13, "#ff5f8f"),
    "bear": (bear, lambda a: body(a, "#35b8e8", stripes("#ffffff")), "#c9874c", "#35b8e8", 13, None),
    "bunny": (bunny, lambda a: body(a, "#b98af0", dots("#ffffff")), "#fff3f6", "#b98af0", 11, None),
    "cat": (cat, lambda a: body(a, "#fff3dc", dungarees), "#ffb24a", "#fff3dc", 13, None),
    "frog": (frog, lambda a: body(a, "#ffd21f", stripes("#ff8a3f")), "#7bdc55", "#ffd21f", 12, None),
}


def eyes(kind):
    def draw(a):
        for s in (-1, 1):
            x = s * 17
            if kind in ("open", "worried"):
                a.disc(x, 0, 6.2, INK, 8)
                a.disc(x - 2, -3, 2.6, WHITE)
                a.disc(x + 2, 3.4, 1.4, WHITE, alpha=0.8)
            elif kind == "closed":
                a.line("M%s 1Q%s 6 %s 1" % (num(x - 7), num(x), num(x + 7)), INK, 3)
            elif kind == "happy":
                a.line("M%s 3Q%s -8 %s 3" % (num(x - 7), num(x), num(x + 7)), INK, 3.4)
            if kind == "worried":
                a.line("M%s %sL%s %s" % tuple(num(v) for v in (x - s * 5, -14, x + s * 6, -10.5)), INK, 2.8)

    return draw


def mouth(kind):
    def draw(a):
        if kind == "smile":
            a.line("M-7 -2Q0 6 7 -2", INK, 2.8)
        elif kind == "sad":
            a.line("M-6 4Q0 -4 6 4", INK, 2.8)
        elif kind == "small":
            a.solid(ellipse_path(0, 1, 4, 4.6), "#a82344", edge=2, rim=0, outline=INK)
        else:
            a.solid(
                "M-10 -4C-5 -2 5 -2 10 -4C11 5 6 10 0 10C-6 10 -11 5 -10 -4Z",
                "#a82344",
                edge=2.2,
                rim=0,
                outline=INK,
                inside=lambda: a.disc(0, 9, 7, "#ff7f93", 5),
            )

    return draw


def write():
    for who, (head, torso, skin, sleeve, cut, shoe) in CAST.items():
        part(who, "head", (128, 124), (64, 116), head)
        part(who, "body", (68, 66), (34, 52), torso)
        part(who, "arm", (28, 56), (14, 12), lambda a: limb(a, 36, 14, sleeve, skin, cut))

        def leg(a):
            limb(a, 22, 17, None, "#fff3f6" if shoe else skin, 0)
            a.solid(
                "M-10 14C-10 10 10 10 10 14L12 22C12 26 -12 26 -12 22Z",
                shoe or dark(skin, 0.12),
                edge=2.4,
                rim=3,
            )

        part(who, "leg", (30, 42), (15, 14), leg)

        a = Art((96, 96))  # the portrait
        a.fill(ellipse_path(48, 48, 46), a.down("#bdeeff", "#8fd9ff"))
        a.add("<g %s>" % a.clip(ellipse_path(48, 48, 46)))
        a.open(0, (48, 110), 0.95)
        torso(a)
        a.close()
        a.open(0, (48, 80), 0.78)
        head(a)
        a.open(0, (0, -62 if who == "frog" else -34))
        eyes("open")(a)
        a.close()
        a.open(0, (0, -12))
        mouth("smile")(a)
        a.close()
        a.close()
        a.close()
        a.line(ellipse_path(48, 48, 45), "#fff6e3", 5)
        a.line(ellipse_path(48, 48, 47), "#c8497c", 1.8)
        a.save("characters/%s/portrait" % who)
    part("seller", "scoop", (34, 58), (17, 46), lambda a: (a.open(0, (-16, -42), 0.25), cone(a), a.close()))
    for kind in ("open", "closed", "happy", "worried"):
        part("faces", "eyes-" + kind, (60, 34), (30, 18), eyes(kind))
    for kind in ("smile", "open", "sad", "small"):
        part("faces", "mouth-" + kind, (28, 24), (14, 10), mouth(kind))
    part("faces", "shadow", (84, 20), (42, 10), lambda a: a.shadow(0, 0, 40, 9, 0.5))
    part(
        "faces",
        "tear",
        (12, 16),
        (6, 8),
        lambda a: a.solid(
            "M0 -7C1 -2 5 1 5 4C5 7 2 8 0 8C-2 8 -5 7 -5 4C-5 1 -1 -2 0 -7Z", "#6fd0ff", edge=1.4, rim=2
        ),
    )
    part(
        "faces",
        "heart",
        (24, 24),
        (12, 12),
        lambda a: a.solid(
            "M0 9C-5 6 -10 2 -10 -3C-10 -10 -2 -10 0 -5C2 -10 10 -10 10 -3C10 2 5 6 0 9Z",
            "#ff4f7a",
            edge=2,
            rim=2.5,
        ),
    )
