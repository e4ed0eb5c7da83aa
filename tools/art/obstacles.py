"""The obstacles, and the special elements of the level modes. One cell is 128 units."""
import math
from brush import *
from pieces import CELL, BOX, piece
from ui import heart, icon, question

ICE = "#9fe0ff"


def cell(draw, name, *more):
    a = Art(CELL, BOX)
    draw(a, *more)
    a.save("obstacles/" + name)


def cane(a, d, width=17):
    """A striped sugar bar."""
    a.line(d, "#8f2442", width + 8)
    a.line(d, "#fffaf2", width)
    a.line(d, "#f5405f", width, 1, 'stroke-dasharray="9 13" style="stroke-linecap:butt"')
    a.open(0, (-2, -3))
    a.line(d, WHITE, 4, 0.75)
    a.close()


def lock(a):
    """A frame with a transparent middle, which leaves the piece behind it recognisable."""
    for x in (11, 117):
        cane(a, "M%d 13V115" % x, 12)
    for y in (11, 117):
        cane(a, "M9 %dH119" % y, 12)
    a.line("M86 92V86C86 74 106 74 106 86V92", "#7a4412", 12)
    a.line("M86 92V86C86 74 106 74 106 86V92", "#eef3fa", 6)
    a.solid(box_path(77, 89, 38, 32, 9), "#ffb71f", outline="#7a4412")
    a.solid(heart(96, 105, 7.5), "#f5405f", edge=3, rim=2)


def ice(a, layer):
    d = round_path(
        [
            (7, 12),
            (40, 5),
            (88, 6),
            (121, 12),
            (123, 60),
            (120, 117),
            (84, 123),
            (38, 122),
            (8, 118),
            (4, 64),
        ],
        13,
    )
    strength = (0.3, 0.55, 0.82)[layer]
    a.fill(d, a.down("#f2fcff", ICE, "#5fb8ee"), strength)
    a.add("<g %s>" % a.clip(d))
    a.fill("M-4 52L60 -6H92L-4 84Z", WHITE, 0.42)
    a.fill("M-4 100L110 -6H122L-4 114Z", WHITE, 0.35)
    a.line(d, WHITE, 15, 0.6)
    if layer == 0:
        a.line("M30 128L44 96L36 82L58 66L54 50M58 66L80 76L98 70M44 96L62 108", "#3f93cf", 5, 0.75)
        a.line("M31 126L45 95L38 82L59 65", WHITE, 2, 0.9)
    a.close()
    a.line(d, "#3a8fd0", 5)
    if layer == 2:
        for x, y, r in ((30, 30, 13), (98, 40, 10), (92, 98, 14), (34, 98, 9)):
            flake(a, x, y, r)


def flake(a, x, y, r, paint=WHITE):
    for i in range(3):
        a.open(i * 60 + 15, (x, y))
        a.line(
            "M%s 0H%sM%s %sL%s 0L%s %sM%s %sL%s 0L%s %s"
            % tuple(
                num(v)
                for v in (-r, r, r, -r * 0.35, r * 0.6, r, r * 0.35, -r, -r * 0.35, -r * 0.6, -r, r * 0.35)
            ),
            paint,
            max(2.4, r * 0.17),
        )
        a.close()


def frost_hint(a):
    """The marker of a piece that may freeze next."""
    d = box_path(7, 7, 114, 114, 26)
    a.fill(d, "#bfeaff", 0.5)
    a.line(d, "#4d9fd6", 9, 0.9, 'stroke-dasharray="2 17"')
    a.line(d, WHITE, 6, 1, 'stroke-dasharray="2 17"')
    for x, y in ((18, 18), (110, 18), (18, 110), (110, 110)):
        flake(a, x, y, 16, "#4d9fd6")
        flake(a, x, y, 14)


def wrapper(a, colour):
    """A sweet in foil. The colour indicates its contents."""
    for s in (1, -1):
        a.open(-18, about=(64, 64))
        a.open(0, (64, 64), (s, 1))
        a.solid(
            round_path([(34, 0), (56, -24), (60, -8), (64, 0), (60, 8), (56, 24)], 5),
            light(colour, 0.2),
            rim=4,
        )
        a.line("M44 -3L54 -11M44 3L54 11", dark(colour, 0.4), 3, 0.6)
        a.close()
        a.close()
    a.open(-18, about=(64, 64))

    def stripes():
        for x in (34, 62, 90):
            a.line("M%d 15C%d 40 %d 88 %d 113" % (x + 6, x - 10, x - 10, x + 6), "#fffaf0", 9, 0.85)

    a.solid(ellipse_path(64, 64, 42, 39), colour, inside=stripes, rim=9)
    a.shine(46, 42, 14, 7, -30, 0.95)
    a.close()
    icon(a, question, 64, 65, 1.35)


def cookie(a, layer):
    """The cookie. Its topping shows the number of layers."""
    a.shadow(64, 110, 56, 14)
    d = wave_ring(64, 68, 52, 1.6, 15)
    a.solid(d, "#d98e3d", outline="#7a4217", rim=8, paint=a.down("#f7c274", "#d98e3d"))
    for x, y in ((28, 58), (42, 100), (100, 66), (84, 104), (64, 112), (22, 80), (106, 86)):
        a.disc(x, y, 4, "#9c5a22", 3, 0.8)
    if layer == 0:
        a.line("M70 17L60 42L74 56L56 78L66 96L58 118", "#7a4217", 7)
        a.line("M74 56L94 60M56 78L34 76", "#7a4217", 5)
    if layer >= 1:
        for x, y, r in ((44, 46, 8), (76, 42, 7), (88, 76, 8), (52, 82, 8), (66, 62, 6)):
            a.solid(ellipse_path(x, y, r, r * 0.85), CHOCOLATE, edge=2, rim=3)
    if layer >= 2:
        c = "#ff86b0" if layer == 2 else "#8a4a2a"
        a.solid(wave_ring(64, 61, 42, 3.4, 8, 12), c, rim=7)
        a.shine(40, 40, 12, 5, -40)
        for i in range(7):
            t = i * 51.4 + 12
            a.open(i * 70, (64 + 28 * math.cos(math.radians(t)), 61 + 27 * math.sin(math.radians(t))))
            a.line("M-4 0H4", (WHITE, "#ffe14d", "#7ff0e0")[i % 3], 5)
            a.close()
    if layer >= 4:
        a.solid(wave_ring(64, 56, 25, 2.6, 6), "#fff6e3", rim=6, edge=4, outline="#b98a66")
        a.line("M64 40C66 26 74 18 86 16", "#3f8a2a", 5)
        a.solid(ellipse_path(64, 50, 15), "#f0243f", edge=4, rim=5)
        a.shine(59, 44, 4.5, 2.6, -35)


def truffle(a, layer):
    a.shadow(64, 114, 48, 12)
    a.solid(
        ellipse_path(64, 64, 51),
        "#8a4a2a",
        rim=10,
        paint=a.glow("#c98254", "#8a4a2a", "#5d2c1a", cx=0.35, cy=0.3, r=0.8),
    )
    if layer == 0:
        a.line("M44 22L56 44L46 58L64 74L58 94", "#43200f", 6)
        a.line("M64 74L84 70L92 80", "#43200f", 5)
    else:
        c = ("#fff1d6", "#ffb71f")[layer - 1]
        d = "M13 60C14 32 36 12 64 12C92 12 114 32 115 60C108 70 100 70 94 62C88 78 78 80 72 68C66 86 52 88 46 70C40 78 32 78 28 64C22 72 16 68 13 60Z"
        a.solid(d, c, outline="#6b3418", rim=7)
        if layer == 2:
            a.solid(star_path(64, 42, 19, 10, radius=4), "#fff6e3", edge=3.5, rim=3, outline="#a85a0a")
    a.shine(41, 31, 13, 6, -38)


def mochi(a, layer):
    """The mochi, which grows with every hit and looks worried on its last layer."""
    r = (53, 47, 41)[layer]
    c = ("#ff7f9f", "#ffb3c6", "#ffe1e8")[layer]
    a.shadow(64, 112, r, 10)
    top = 112 - r * 1.85
    d = "M%s 112C%s 112 %s %s %s %sC%s %s %s %s 64 %sC%s %s %s %s %s %sC%s %s %s 112 %s 112Z" % tuple(
        num(v)
        for v in (
            64 - r * 0.7,
            64 - r * 1.02,
            64 - r * 1.05,
            112 - r * 0.3,
            64 - r,
            112 - r * 0.85,
            64 - r * 0.95,
            top + r * 0.3,
            64 - r * 0.55,
            top,
            top,
            64 + r * 0.55,
            top,
            64 + r * 0.95,
            top + r * 0.3,
            64 + r,
            112 - r * 0.85,
            64 + r * 1.05,
            112 - r * 0.3,
            64 + r * 1.02,
            64 + r * 0.7,
        )
    )
    a.solid(d, c, rim=9, outline="#a83a62")
    y = 112 - r * 0.85
    for s in (-1, 1):
        if layer == 0:
            a.line(
                "M%s %sL%s %sL%s %s"
                % tuple(num(v) for v in (64 + s * 23, y - 7, 64 + s * 13, y, 64 + s * 23, y + 7)),
                "#5b1f4d",
                5,
            )
        else:
            a.disc(64 + s * 17, y, 5.5, "#5b1f4d", 6.5)
            a.disc(64 + s * 17 - 2, y - 2.5, 2, WHITE)
        a.disc(64 + s * 29, y + 11, 6.5, "#ff5f8a", 4, 0.55)
    a.line(
        ("M55 %s C60 %s 68 %s 73 %s" % (num(y + 15), num(y + 8), num(y + 8), num(y + 15)))
        if layer == 0
        else ("M58 %s C61 %s 67 %s 70 %s" % (num(y + 9), num(y + 14), num(y + 14), num(y + 9))),
        "#5b1f4d",
        4.5,
    )
    a.shine(64 - r * 0.52, top + r * 0.38, r * 0.26, r * 0.13, -38)


def belt(a, frm, to):
    """A belt from one edge of the cell to another. The arrows are on these edges, where pieces don't cover them."""
    edges = {"top": (64, 0), "bottom": (64, 128), "left": (0, 64), "right": (128, 64)}
    (x0, y0), (x1, y1) = edges[frm], edges[to]
    straight = x0 == x1 or y0 == y1
    # The centre of a bend is the corner between its two edges.
    cx, cy = x0 + x1 - 64, y0 + y1 - 64
    sweep = int((x0 - cx) * (y1 - cy) - (y0 - cy) * (x1 - cx) > 0)
    d = (
        "M%d %dL%d %d" % (x0, y0, x1, y1)
        if straight
        else "M%d %dA64 64 0 0 %d %d %d" % (x0, y0, sweep, x1, y1)
    )
    for paint, width in (
        ("#5b2a55", 118),
        ("#ff9dbd", 109),
        ("#c8497c", 94),
        ("#ffe9c4", 88),
        ("#fff3dc", 66),
    ):
        a.line(d, paint, width, 1, 'style="stroke-linecap:butt"')
    for t in (0, 1):
        if straight:
            x, y, dx, dy = x0 + (x1 - x0) * t, y0 + (y1 - y0) * t, x1 - x0, y1 - y0
        else:
            turn = math.radians(90 * t * (1 if sweep else -1))
            rx, ry = x0 - cx, y0 - cy
            rx, ry = rx * math.cos(turn) - ry * math.sin(turn), rx * math.sin(turn) + ry * math.cos(turn)
            x, y = cx + rx, cy + ry
            dx, dy = (-ry, rx) if sweep else (ry, -rx)
        a.open(math.degrees(math.atan2(dy, dx)), (x, y))
        a.line("M-13 -38L9 0L-13 38", "#e8642c", 13)
        a.line("M-13 -38L9 0L-13 38", "#ffc15e", 6)
        a.close()


def hood(a):
    a.solid("M4 40C4 14 30 4 64 4C98 4 124 14 124 40V66H4Z", "#ff7fa8", rim=7)
    a.fill("M18 66C18 42 38 30 64 30C90 30 110 42 110 66Z", "#4a1f4a")
    for i in range(5):
        c = "#fff6e3" if i % 2 else "#f5405f"
        x = 4 + i * 24
        a.solid(
            "M%d 50H%dV68C%d 82 %d 82 %d 68Z" % (x, x + 24, x + 24, x, x),
            c,
            edge=3.5,
            rim=3,
            outline="#8f2442",
        )


def flipper(a, closed):
    a.solid(box_path(4, 4, 120, 120, 20), "#e09a48", outline="#7a4217", rim=6)
    if closed:
        a.solid(box_path(14, 14, 100, 100, 13), "#f7c57c", edge=4, rim=6, outline="#9c5a22")
        for i in range(1, 4):
            a.line("M%d 18V110M18 %dH110" % (14 + i * 25, 14 + i * 25), "#c67f35", 5, 0.8)
            a.line("M%d 18V110M18 %dH110" % (16 + i * 25, 16 + i * 25), "#ffe6b4", 2, 0.8)
        a.solid(ellipse_path(64, 64, 15), "#ff7fa8", edge=4, rim=4)
    else:
        a.fill(box_path(15, 15, 98, 98, 12), a.down("#3b2350", "#5d3f78"))
        a.line(box_path(15, 15, 98, 98, 12), "#7a4217", 4)


def milk(a):
    a.solid(
        round_path([(46, 12), (82, 12), (82, 34), (98, 56), (98, 118), (30, 118), (30, 56), (46, 34)], 12),
        "#dff2ff",
        outline="#5a86b5",
        rim=7,
        paint=a.down("#ffffff", "#cfe9fb"),
    )
    a.solid(box_path(40, 5, 48, 18, 7), "#ff5f8f", edge=4.5, rim=4)
    a.solid(box_path(30, 66, 68, 32, 3), "#35a8f0", edge=3.5, rim=4)
    a.solid(heart(64, 82, 11), WHITE, edge=0, rim=0)
    a.shine(41, 50, 4, 12, 25)


def cow(a):
    for s in (1, -1):
        a.open(0, (64, 0), (s, 1))
        a.solid("M27 32C24 18 30 8 41 6C44 18 42 28 38 36Z", "#ffe9c4", edge=4.5, rim=4, outline="#9c6a3a")
        a.solid("M34 44C44 30 60 32 62 40C60 54 46 60 35 58Z", "#8a5a48", edge=4.5, rim=4)
        a.close()

    def patch():
        a.fill("M66 10H120V70C98 76 78 64 74 44Z", "#8a5a48")

    a.solid(
        "M64 18C92 18 102 34 102 56C102 72 108 82 104 94C98 112 82 118 64 118C46 118 30 112 24 94C20 82 26 72 26 56C26 34 36 18 64 18Z",
        "#fffaf2",
        inside=patch,
        outline="#6b4438",
        shade=0.2,
    )
    a.solid(ellipse_path(64, 92, 37, 23), "#ffb3c6", edge=4.5, rim=5, outline="#b5577a")
    for s in (-1, 1):
        a.disc(64 + s * 17, 56, 7, "#3a1f3f", 9)
        a.disc(64 + s * 17 - 2, 52, 2.6, WHITE)
        a.disc(64 + s * 14, 86, 4, "#b5577a", 5)
    a.line("M52 99C58 106 70 106 76 99", "#b5577a", 4.5)


def dispenser(a):
    """The dispenser. The rig adds the pieces in the globe and on the label."""
    a.shadow(64, 120, 52, 8)
    a.solid(round_path([(14, 66), (114, 66), (121, 122), (7, 122)], 11), "#35b8e8", rim=7)
    a.solid(
        "M14 66C10 24 36 5 64 5C92 5 118 24 114 66Z",
        "#d9f6ff",
        outline="#2d7fb0",
        rim=6,
        paint=a.down(("#ffffff", 0, 0.95), ("#a9e4fb", 1, 0.95)),
    )
    a.shine(32, 32, 6, 14, 32)
    a.solid(ellipse_path(64, 94, 25), "#fff6e3", edge=4, rim=4, outline="#1f3b70")
    for x in (22, 106):
        a.solid(ellipse_path(x, 92, 6), "#ff5f8f", edge=3, rim=2)
    a.solid(box_path(6, 58, 116, 14, 7), "#fff6e3", edge=4, rim=4, outline="#2d7fb0")


def cannon(a, colour):
    """The cannon, pointing to the left. The game rotates it, so it is lit from the front."""
    c = PIECES.get(colour, "#b9a6d9")
    a.disc(64, 64, 58, dark(c, 0.55))
    a.disc(64, 64, 53, a.glow(light(c, 0.45), (c, 0.7), dark(c, 0.2)))
    a.line(ellipse_path(64, 64, 47), light(c, 0.7), 3, 0.7)
    for y in (20, 108):
        a.disc(64, y, 4.5, light(c, 0.8))
    barrel = round_path([(18, 30), (92, 38), (92, 90), (18, 98)], 9)
    a.fill(barrel, a.down("#f09a12", "#ffd75e", "#f09a12"))
    a.line(barrel, "#8a4a0a", 5)
    a.line("M34 34V94M46 36V92", "#8a4a0a", 3.5, 0.55)
    muzzle = box_path(3, 22, 22, 84, 10)
    a.fill(muzzle, a.down("#d93a6c", "#ff9dbd", "#d93a6c"))
    a.line(muzzle, "#8f2442", 5)
    a.fill(box_path(3, 36, 8, 56, 4), "#4a1f4a")
    a.disc(72, 64, 35, "#8a4a0a")
    a.disc(72, 64, 31, a.glow("#ffffff", ("#fff6e3", 0.7), "#ffe0a8"))


def energizer():
    """A mixing jar on four cells: its back, and for each colour the juice and the glass in front of it. The rig raises
    the juice, and adds a piece of the colour."""
    a = Art((116, 116), (232, 232))
    a.shadow(116, 222, 96, 12)
    a.fill(box_path(34, 52, 164, 156, 26), a.down("#5a4a86", "#3b2f66"))
    a.save("obstacles/energizer-back")
    for name, c in PIECES.items():
        # Wider than the inside of the glass, so that the rim of the glass covers the juice's edges.
        a = Art((82, 74), (164, 148))
        a.fill("M0 8C20 -2 34 -2 54 8S90 18 110 8S146 -2 164 8V148H0Z", a.down(light(c, 0.45), (c, 0.25), dark(c, 0.12)))
        a.fill("M0 8C20 -2 34 -2 54 8S90 18 110 8S146 -2 164 8V17C146 7 130 17 110 17S74 7 54 17S20 7 0 17Z", WHITE, 0.55)
        for x, y, r in ((30, 120, 9), (128, 96, 12), (74, 60, 7), (138, 44, 7), (26, 54, 6), (88, 128, 6)):
            a.disc(x, y, r, WHITE, alpha=0.4)
        a.save("obstacles/energizer-juice-" + name)
        a = Art((116, 116), (232, 232))
        a.line(box_path(34, 52, 164, 156, 26), dark(c, 0.5), 17)
        a.line(box_path(34, 52, 164, 156, 26), light(c, 0.78), 8)
        a.shine(57, 112, 7, 34, 3, 0.75)
        a.shine(58, 168, 6, 9, 3, 0.6)
        a.solid(box_path(24, 34, 184, 30, 14), c, edge=7, rim=8)
        a.solid(ellipse_path(116, 21, 21, 16), "#ffd21f", edge=6, rim=6)
        a.solid(box_path(36, 196, 160, 30, 13), dark(c, 0.12), edge=7, rim=8)
        a.save("obstacles/energizer-" + name)


def sprinkled(a, layer):
    """Jelly under the pieces, thinner with each hit."""
    c = ("#ffa3cd", "#ff62a8", "#d92f86")[layer]
    a.fill(box_path(4, 4, 120, 120, 20), a.down(light(c, 0.25), c), (0.88, 0.96, 1)[layer])
    a.line(box_path(7, 7, 114, 114, 18), WHITE, 5, 0.6)
    a.line(box_path(4, 4, 120, 120, 20), dark(c, 0.3), 4, 0.8)
    a.shine(26, 22, 13, 6, -30)
    for i in range(3 + layer * 3):
        t = i * 137.5
        a.open(t, (64 + 44 * math.cos(math.radians(t)), 66 + 42 * math.sin(math.radians(t))))
        a.line("M-5 0H5", (WHITE, "#ffe14d", "#7ff0e0")[i % 3], 6)
        a.close()


def crate(a, layer):
    a.solid(box_path(6, 8, 116, 114, 13), "#e5a057", outline="#7a4217", rim=7)
    for y in (42, 74):
        a.line("M10 %dH118" % (y + 4), "#a8682a", 4, 0.9)
        a.line("M10 %dH118" % (y + 7), "#ffd79a", 2, 0.8)
    if layer == 0:
        a.fill(round_path([(32, 28), (70, 22), (98, 40), (92, 88), (54, 98), (30, 76)], 6), "#5b2a1a")
        piece(a, "red", 0.42)
        a.line("M32 28L46 40M98 40L82 50M54 98L60 84", "#7a4217", 5)
    if layer >= 1:
        for d in ("M22 26L106 106",) + (("M106 26L22 106",) if layer == 2 else ()):
            a.line(d, "#7a4217", 25)
            a.line(d, "#f7bd78", 17)
            a.line(d, "#ffe0ac", 3, 0.8, 'transform="translate(2 -5)"')
    for x, y in ((20, 22), (108, 22), (20, 108), (108, 108)):
        a.solid(ellipse_path(x, y, 6.5), "#ffe14d", edge=3, rim=2, outline="#7a4217")


def cherry(a):
    a.line("M46 74C48 44 60 24 84 12M84 76C82 50 82 30 84 12", "#2f7a22", 10)
    a.line("M46 74C48 44 60 24 84 12M84 76C82 50 82 30 84 12", "#62c83a", 4)
    a.solid("M84 13C98 4 114 8 120 22C106 32 90 28 84 13Z", "#5ccb35", edge=4, rim=4)
    for x, y in ((88, 88), (40, 86)):
        a.solid(ellipse_path(x, y, 28, 27), "#e8173c", rim=8)
        a.shine(x - 11, y - 12, 8, 4.5, -38, 0.95)


def bowl(a, filled):
    a.shadow(64, 118, 42, 8)
    if filled:
        for x, y, c in ((42, 46, "#ff9dbd"), (84, 44, "#8fe3cf"), (64, 32, "#fff1c9")):
            a.solid(ellipse_path(x, y, 24), c, rim=6)
    a.solid("M12 54H116C117 84 96 102 64 102C32 102 11 84 12 54Z", "#6fd0ff", rim=8)
    a.solid(round_path([(52, 100), (76, 100), (92, 120), (36, 120)], 7), "#6fd0ff", rim=5)
    a.solid(box_path(6, 46, 116, 16, 8), "#e3f7ff", edge=5, rim=4, outline="#2d7fb0")
    a.shine(30, 72, 6, 12, -20)


def cone(a):
    """The cone of the harvest mode."""
    a.solid("M28 62H100L70 120C67 125 61 125 58 120Z", "#f0a850", outline="#8a4a1a", rim=6)
    a.line("M38 68L72 112M56 66L82 98M90 68L56 112M72 66L46 98", "#b5692a", 3.5, 0.8)
    a.solid(
        "M22 58C14 50 18 38 26 34C26 16 44 6 64 6C84 6 102 16 102 34C110 38 114 50 106 58C100 68 92 62 86 68C80 74 72 66 64 70C56 74 50 66 42 68C34 70 28 66 22 58Z",
        "#fff1f6",
        outline="#c05a86",
        rim=8,
    )
    a.solid(ellipse_path(74, 12, 10), "#f0243f", edge=4, rim=4)
    a.shine(40, 27, 11, 6, -38)


def write():
    cell(lock, "lock")
    for i in range(3):
        cell(ice, "ice-%d" % i, i)
        cell(truffle, "truffle-%d" % i, i)
        cell(mochi, "mochi-%d" % i, i)
        cell(sprinkled, "jelly-%d" % i, i)
        cell(crate, "crate-%d" % i, i)
    for i in range(5):
        cell(cookie, "cookie-%d" % i, i)
    cell(frost_hint, "frost-hint")
    for name, colour in PIECES.items():
        cell(wrapper, "wrapper-" + name, colour)
    energizer()
    # Two bends are enough, since the game rotates them.
    for frm, to in (("top", "bottom"), ("bottom", "top"), ("left", "right"), ("right", "left"), ("top", "left"), ("top", "right")):
        cell(belt, "conveyor-%s-%s" % (frm, to), frm, to)
    cell(hood, "conveyor-hood")
    cell(flipper, "flipper-open", False)
    cell(flipper, "flipper-closed", True)
    cell(milk, "milk")
    cell(cow, "farm")
    cell(dispenser, "dispenser")
    for name in (*PIECES, "empty"):
        cell(cannon, "cannon-" + name, name)
    cell(cherry, "gather-target")
    cell(bowl, "gather-collector", False)
    cell(bowl, "gather-collector-full", True)
    cell(cone, "harvest-collector")
