"""The boss, a crab in a beach bucket. All skins share the same sizes and joints."""
import json
import math
import os
from brush import *
from characters import INK, pair, part
from obstacles import cone
from ui import icon
from worlds import compact

SHELL, BELLY = "#ff7a55", "#ffd9a8"
EYES = ("open", "angry", "sad", "closed", "happy", "dizzy")


def shell(a):
    for s in (1, -1):
        a.open(0, scale=(s, 1))
        for x, y, turn in ((70, -26, 28), (74, -48, 4)):
            a.open(turn, (x, y))
            a.solid(round_path([(-6, -8), (24, -3), (24, 3), (-6, 8)], 4), dark(SHELL, 0.08), edge=2.6, rim=3)
            a.close()
        a.close()
    d = "M0 -124C52 -124 92 -94 90 -54C88 -18 50 0 0 0C-50 0 -88 -18 -90 -54C-92 -94 -52 -124 0 -124Z"

    def pattern():
        a.fill("M0 -50C34 -50 64 -42 74 -22C60 4 30 8 0 8C-30 8 -60 4 -74 -22C-64 -42 -34 -50 0 -50Z", BELLY)
        for x, y, r in ((-62, -86, 8), (-44, -104, 5), (-74, -68, 4.5), (62, -86, 8), (44, -104, 5), (74, -68, 4.5)):
            a.disc(x, y, r, light(SHELL, 0.45), r * 0.8, 0.8)

    a.solid(d, SHELL, edge=3, rim=9, inside=pattern, shade=0.3)
    a.shine(-42, -98, 17, 7, -28)
    for s in (-1, 1):
        a.disc(s * 58, -44, 11, "#ff4f6f", 7, 0.4)


def eye(kind):
    """An eye stalk."""

    def draw(a):
        a.solid(round_path([(-6, -34), (6, -34), (8, 4), (-8, 4)], 4), SHELL, edge=2.6, rim=3, shade=0.2)
        y = -48

        def lid(d):
            a.fill(d, dark(SHELL, 0.06))

        a.add("<g %s>" % a.clip(ellipse_path(0, y, 21)))
        a.fill(ellipse_path(0, y, 21), a.down("#ffffff", "#e6effa"))
        if kind in ("open", "angry", "sad"):
            a.disc(3, y + 3, 9.5, INK, 11)
            a.disc(0, y - 1, 3.8, WHITE)
            a.disc(6, y + 8, 2, WHITE, alpha=0.8)
        if kind == "angry":
            lid("M-24 %dH24V%dL-24 %dZ" % (y - 24, y + 4, y - 11))
            a.line("M-22 %dL22 %d" % (y - 11, y + 3), INK, 3)
        elif kind == "sad":
            lid("M-24 %dH24V%dL-24 %dZ" % (y - 24, y - 13, y))
            a.line("M-22 %dL22 %d" % (y - 1, y - 13), INK, 3)
        elif kind in ("closed", "happy"):
            lid(ellipse_path(0, y, 22))
        elif kind == "dizzy":
            points = [
                (
                    (1.2 + t * 0.86) * math.cos(t * 0.62),
                    y + (1.2 + t * 0.86) * math.sin(t * 0.62),
                )
                for t in range(20)
            ]
            a.line(smooth_path(points, False), "#7a3fb5", 3.4)
        a.close()
        if kind == "closed":
            a.line("M-13 %dQ0 %d 13 %d" % (y + 2, y + 10, y + 2), INK, 3.4)
        elif kind == "happy":
            a.line("M-13 %dQ0 %d 13 %d" % (y + 5, y - 12, y + 5), INK, 3.6)
        a.line(ellipse_path(0, y, 21), dark(SHELL, 0.5), 3)

    return draw


def mouth(kind):
    def draw(a):
        if kind == "grin":
            d = "M-34 -9C-16 -1 16 -1 34 -9C32 10 16 17 0 17C-16 17 -32 10 -34 -9Z"

            def teeth():
                a.line("M-40 4Q0 14 40 4M-21 -9V20M-7 -9V20M7 -9V20M21 -9V20", "#c9a08a", 2)

            a.solid(d, "#fffaf0", edge=3, rim=0, inside=teeth, outline=INK)
        elif kind == "open":
            d = "M-34 -14C-16 -20 16 -20 34 -14C38 14 22 30 0 30C-22 30 -38 14 -34 -14Z"

            def inside():
                a.disc(0, 28, 22, "#ff7f93", 14)
                a.fill("M-40 -24H40V-7L28 -2L18 -8L8 -2L-2 -8L-12 -2L-22 -8L-32 -2L-40 -8Z", "#fffaf0")

            a.solid(d, "#8f1f3f", edge=3, rim=0, inside=inside, outline=INK)
        elif kind == "sad":
            a.line("M-24 8Q-16 -4 -8 3Q0 10 8 3Q16 -4 24 8", INK, 4)
        elif kind == "shut":
            a.line("M-26 -2Q0 11 26 -2M-29 -7L-24 3M29 -7L24 3", INK, 5)
        elif kind == "small":
            a.solid(ellipse_path(0, 4, 9, 11), "#8f1f3f", edge=3, rim=0, outline=INK)

    return draw


def cap(a):
    """A small captain's cap."""
    a.solid("M-44 -14C-56 -40 -30 -54 0 -54C30 -54 56 -40 44 -14C20 -22 -20 -22 -44 -14Z", "#fffaf2", edge=3, rim=6, outline="#8a6a9c")
    a.solid("M-43 -10C-20 -20 20 -20 43 -10L41 -22C18 -31 -18 -31 -41 -22Z", "#2f62c9", edge=2.6, rim=3)
    a.solid("M-40 -9C-18 -18 18 -18 40 -9C28 4 -28 4 -40 -9Z", "#3a2a5c", edge=2.6, rim=4)
    a.solid(star_path(0, -34, 13, 6.5, radius=3), "#ffd21f", edge=2.4, rim=2.5)


def crown(a):
    a.solid(round_path([(-34, 0), (-42, -44), (-19, -24), (0, -54), (19, -24), (42, -44), (34, 0)], 4), "#ffc61f", edge=3, rim=5)
    for x, c in ((-19, "#1fa0f2"), (0, "#f5324f"), (19, "#5ccb35")):
        a.solid(ellipse_path(x, -11, 5.5), c, edge=2, rim=2)


def bobble(a):
    """A knitted cap."""
    a.solid("M-42 -8C-48 -40 -24 -50 0 -50C24 -50 48 -40 42 -8Z", "#ff6f9c", edge=3, rim=6,
            inside=lambda: a.line("M-50 -27L-37 -36L-24 -27L-11 -36L2 -27L15 -36L28 -27L41 -36L54 -27", "#fff6e3", 5))
    a.solid(box_path(-46, -17, 92, 19, 9), "#fff6e3", edge=2.8, rim=4, outline="#8a6a9c")
    for x in range(-33, 40, 11):
        a.line("M%d -12V-3" % x, "#d9c3dc", 2.6)
    a.solid(ellipse_path(0, -50, 12), "#fffaf2", edge=2.8, rim=4, outline="#8a6a9c")


def bucket(a):
    for s in (-1, 1):
        a.disc(s * 92, -74, 9, "#c8497c", 9)
    d = round_path([(-98, -84), (98, -84), (78, 0), (-78, 0)], 12)

    def pattern():
        a.fill("M-110 -34C-90 -46 -70 -22 -46 -34C-22 -46 -4 -22 20 -34C44 -46 66 -22 110 -36V10H-110Z", "#35b8e8")
        a.line("M-110 -34C-90 -46 -70 -22 -46 -34C-22 -46 -4 -22 20 -34C44 -46 66 -22 110 -36", "#fff6e3", 5)

    a.solid(d, "#ffd21f", edge=3, rim=8, inside=pattern)
    a.solid(box_path(-104, -92, 208, 20, 10), "#ff7fa8", edge=3, rim=5)
    a.shine(-74, -60, 5, 13, 12)


def arm(a):
    """The arm. Its joint is the shoulder. Ends close above it, because attacks stretch the arm to five times its length."""
    d = "M-11 4C-11 -5 11 -5 11 4V100C11 114 -11 114 -11 100Z"

    def rings():
        for y in range(2, 110, 15):
            a.line("M-14 %dQ0 %d 14 %d" % (y, y + 5, y), dark(SHELL, 0.2), 3, 0.5)

    a.solid(d, SHELL, edge=2.8, rim=4, inside=rings, shade=0.25)


def claw(closed):
    """The claw. Its joint is the wrist; the pincers are below."""

    def draw(a):
        if closed:
            a.solid(
                "M-12 -8C-46 2 -60 40 -50 68C-42 92 -12 104 14 93C-4 88 -20 76 -19 62C-17 46 -4 38 8 42C20 47 26 62 15 91"
                "C34 86 44 74 46 58C52 34 40 2 12 -8Z",
                SHELL,
                edge=3,
                rim=8,
                shade=0.3,
            )
        else:
            a.solid(
                "M-12 -8C-46 2 -58 40 -46 72C-40 90 -26 96 -18 90C-26 74 -18 54 -2 46C12 42 22 52 26 74C28 84 38 84 42 72C54 38 42 2 12 -8Z",
                SHELL,
                edge=3,
                rim=8,
                shade=0.3,
            )
        a.shine(-22, 20, 13, 6, -50)
        for x, y in ((14, 22), (22, 36)):
            a.disc(x, y, 4, light(SHELL, 0.45), 3.4, 0.8)
        a.solid(box_path(-16, -16, 32, 18, 8), "#fff6e3", edge=2.8, rim=3, outline="#8a6a9c")

    return draw


def gun(a):
    """A sprinkle cannon. Its muzzle is below the joint."""
    for s in (-1, 1):
        a.solid(ellipse_path(s * 36, 4, 15), "#8e5be8", edge=3, rim=4)
        a.disc(s * 36, 4, 5, "#ffd21f")

    def stripes():
        for y in range(-30, 80, 18):
            a.line("M-50 %dL50 %d" % (y, y + 22), "#fffaf2", 7)

    a.solid(round_path([(-30, -30), (30, -30), (24, 58), (-24, 58)], 12), "#ff5f8f", edge=3, rim=7, inside=stripes)
    a.solid(box_path(-33, 48, 66, 20, 9), "#ffc61f", edge=3, rim=4)
    a.fill(ellipse_path(0, 66, 22, 6), "#4a1f4a")
    a.solid(ellipse_path(0, -34, 17, 12), "#ffc61f", edge=3, rim=4)


def flag(a):
    a.line("M0 0V-62", "#b5743f", 6)
    a.solid("M3 -62C18 -70 32 -52 50 -60V-28C32 -20 18 -38 3 -30Z", "#ffffff", edge=2.8, rim=4, outline="#8a6a9c")


SKINS = {"captain": ("#ff7a55", "#ffd9a8", cap), "king": ("#b06be8", "#f3d2ff", crown), "skier": ("#2fb9b4", "#d6fff0", bobble)}
# The boss that popups and the map show in worlds of these themes. The default is the captain.
OF_THEMES = {"hills": "king", "peak": "skier"}


def skin(who):
    """Returns the drawings of a skin by slot."""
    sprite = lambda name, joint, **more: {"Sprite": "characters/boss/%s/%s" % (who, name), "Joint": joint, **more}
    worn = {"shell": {"shell": sprite("shell", [106, 128])}, "hat": {"hat": sprite("hat", [54, 62])}}
    for side, turned in (("left", {}), ("right", {"ScaleX": -1})):
        worn["eye-" + side] = {kind: sprite("eye-" + kind, [25, 76], **turned) for kind in EYES}
        worn["arm-" + side] = {"arm": sprite("arm", [15, 14])}
        worn["knob-" + side] = {"knob": sprite("arm", [15, 14], ScaleY=0.25)}
        worn["claw-" + side] = {kind: sprite("claw-" + kind, [58, 22], **turned) for kind in ("open", "closed")}
    return worn


def write_skins():
    path = os.path.join(ROOT, "..", "rigs", "boss.json")
    with open(path) as f:
        text = f.read()
    first, end = text.index('    "captain": {'), text.index('\n  },\n  "Animations"')
    skins = ["    %s: %s" % (json.dumps(who), compact(skin(who), 2)) for who in SKINS]
    with open(path, "w") as f:
        f.write(text[:first] + ",\n".join(skins) + text[end:])


def write():
    global SHELL, BELLY
    write_skins()
    for who, (SHELL, BELLY, hat) in SKINS.items():
        folder = "boss/" + who
        part(folder, "shell", (212, 134), (106, 128), shell)
        for kind in EYES:
            part(folder, "eye-" + kind, (50, 84), (25, 76), eye(kind))
        part(folder, "hat", (108, 72), (54, 62), hat)
        part(folder, "arm", (30, 130), (15, 14), arm)
        part(folder, "claw-open", (112, 124), (58, 22), claw(False))
        part(folder, "claw-closed", (112, 124), (58, 22), claw(True))
        a = Art((96, 96))  # the portrait
        a.fill(ellipse_path(48, 48, 46), a.down("#ffe6b0", "#ffb36b"))
        a.add("<g %s>" % a.clip(ellipse_path(48, 48, 46)))
        a.open(0, (48, 92), 0.46)
        for s in (-1, 1):
            a.open(0, (s * 34, -112), (s, 1))
            eye("angry")(a)
            a.close()
        shell(a)
        a.open(0, (0, -112))
        hat(a)
        a.close()
        a.open(0, (0, -40))
        mouth("grin")(a)
        a.close()
        a.close()
        a.close()
        a.line(ellipse_path(48, 48, 45), "#fff6e3", 5)
        a.line(ellipse_path(48, 48, 47), "#c8497c", 1.8)
        a.save("characters/%s/portrait" % folder)
        for theme in [theme for theme, boss in {"": "captain", **OF_THEMES}.items() if boss == who]:
            a.save("gates/boss" + (theme and "-" + theme))
    for kind in ("grin", "open", "sad", "shut", "small"):
        part("boss", "mouth-" + kind, (84, 60), (42, 24), mouth(kind))
    part("boss", "bucket", (216, 104), (108, 98), bucket)
    part("boss", "gun", (112, 128), (56, 52), gun)
    part("boss", "flag", (60, 78), (6, 72), flag)
    part("boss", "shadow", (230, 34), (115, 17), lambda a: a.shadow(0, 0, 110, 15, 0.5))
    a = Art((8, 960))  # a sunset tint, stretched over the whole scenery
    a.fill("M0 0H8V960H0Z", a.down(("#4b2a8c", 0.25, 0.55), ("#d94f8a", 0.38, 0.42), ("#ff9a4f", 0.475, 0.36), ("#c8508a", 0.75, 0.3)))
    a.save("backgrounds/level-evening")
