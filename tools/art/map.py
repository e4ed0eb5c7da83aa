"""Map elements shared by all worlds: nodes, gate, shop, truck and exits."""
import math
from brush import *
from backgrounds import awning, truck
from notices import bust
from obstacles import cone
from ui import heart


def disc_button(a, c, rim="#fff6e3", depth=13, face=None):
    """A thick sweet, the base of a node, 128 by 122."""
    a.shadow(66, 92, 62, 28, 0.42)
    a.fill(ellipse_path(64, 64 + depth, 55, 44), dark(c, 0.55))
    a.fill(ellipse_path(64, 62 + depth, 52.5, 41.5), a.down(dark(c, 0.12), (dark(c, 0.4), 1), x=1, y=0.4))
    a.solid(ellipse_path(64, 58, 55, 44), rim, edge=3.5, rim=6, outline=dark(c, 0.55), shade=0.3)
    a.fill(ellipse_path(64, 58, 43.5, 33.5), dark(c, 0.42))
    a.fill(ellipse_path(64, 59, 41.5, 31.5), face or a.down(light(c, 0.25), c))


def nodes():
    a = Art((104, 99), (128, 122))
    disc_button(a, "#a99bb8", "#e4dcec", face=a.down("#b9acc8", "#9a8bb0"))
    a.save("map/node-locked")
    a = Art((104, 99), (128, 122))
    disc_button(a, "#f08a3c", "#fffaf0", face=a.down("#ffffff", "#ffeed2"))
    a.save("map/node-open")
    # The glossy top, tinted with the colour of the level's mode.
    a = Art((104, 99), (128, 122))
    a.fill(ellipse_path(64, 59, 41.5, 31.5), a.down("#ffffff", ("#f4f4f4", 0.5), "#cfcfd6"))
    a.fill(ellipse_path(64, 50, 32, 18), a.down((WHITE, 0, 0.9), (WHITE, 1, 0.05)))
    a.line("M30 68A41 31 0 0 0 98 68", "#8c8c9c", 3, 0.3)
    a.save("map/node-top")
    a = Art((168, 150))
    a.disc(84, 75, 84, a.glow((WHITE, 0, 0), (WHITE, 0.52, 0.1), (WHITE, 0.68, 0.95), (WHITE, 1, 0)), 75)
    a.save("map/node-glow")
    # The pointer that bounces above the current node.
    a = Art((44, 50), (88, 100))
    a.solid(
        "M44 92C36 82 12 60 12 40C12 20 26 8 44 8C62 8 76 20 76 40C76 60 52 82 44 92Z", "#ff4f7f", edge=5, rim=8
    )
    a.solid(star_path(44, 40, 21, 11, radius=4), "#fff3c4", edge=0, rim=4)
    a.save("map/pointer")


def locks():
    for name, body, shackle in (
        ("closed", "#ffb71f", "M30 50V34C30 10 70 10 70 34V50"),
        ("open", "#7fd84e", "M30 50V32C30 6 68 4 71 24"),
    ):
        a = Art((36, 38), (100, 106))
        a.line(shackle, "#5b3a6a", 21)
        a.line(shackle, "#eef3fa", 11)
        a.solid(box_path(14, 44, 72, 54, 15), body, edge=6, rim=9)
        if name == "open":
            a.line("M33 71L46 84L69 59", WHITE, 11)
        else:
            a.disc(50, 66, 8, "#7a4412")
            a.line("M50 68V82", "#7a4412", 7)
        a.save("map/lock-" + name)


def gate():
    a = Art((232, 190), (464, 380))
    a.shadow(232, 352, 210, 24, 0.45)
    for x in (34, 366):
        a.solid(box_path(x, 112, 64, 244, 14), "#ffe9cf", edge=7, rim=9, outline="#8f2442")
        a.add("<g %s>" % a.clip(box_path(x + 5, 117, 54, 234, 10)))
        for i in range(8):
            a.fill("M%d %dl74 -44v27l-74 44Z" % (x - 5, 150 + i * 52), "#ff5f86")
        a.fill(box_path(x + 8, 118, 11, 232, 5), WHITE, 0.5)
        a.close()
        a.solid(ellipse_path(x + 32, 96, 38), "#ffd21f", edge=7, rim=10)
        a.shine(x + 20, 82, 11, 7)
    a.solid(
        "M26 188C90 96 374 96 438 188L426 232C360 158 104 158 38 232Z", "#ff7fa8", edge=7, rim=9, outline="#8f2442"
    )
    for i in range(9):
        t = (i + 0.5) / 9
        a.disc(
            52 + 360 * t, 202 - 4 * t * (1 - t) * 66, 8, a.glow("#fffde0", ("#ffe36a", 0.6), "#ffb42a"), alpha=0.95
        )
    a.save("map/gate")
    # The bars of the gate, a separate picture because they disappear when it opens.
    a = Art((156, 96), (312, 192))
    for x in range(28, 300, 43):
        a.line("M%d 20V180" % x, "#8f2442", 17)
        a.line("M%d 20V180" % x, "#ffe9cf", 9)
        a.disc(x, 15, 12, "#ffd21f")
    for y in (58, 140):
        a.line("M12 %dH300" % y, "#8f2442", 19)
        a.line("M12 %dH300" % y, "#ffc9da", 10)
    a.save("map/gate-bars")
    for count, c, ribbon in ((1, "#d98a52", "#35b8e8"), (2, "#cfd8ea", "#7ed04b"), (3, "#ffc928", "#ff5f86")):
        a = Art((84, 100), (168, 200))
        a.solid(round_path([(44, 106), (76, 116), (62, 190), (46, 172), (22, 182)], 5), ribbon, edge=5, rim=6)
        a.solid(round_path([(124, 106), (92, 116), (106, 190), (122, 172), (146, 182)], 5), ribbon, edge=5, rim=6)
        a.solid(wave_ring(84, 78, 64, 4, 14), c, edge=6, rim=10)
        a.solid(ellipse_path(84, 78, 47), light(c, 0.25), edge=4, rim=7)
        for i in range(count):
            x, y = {1: [(84, 78)], 2: [(64, 80), (104, 80)], 3: [(62, 90), (84, 58), (106, 90)]}[count][i]
            a.solid(star_path(x, y, 24 if count == 1 else 17, 12 if count == 1 else 8.5, radius=3), WHITE, edge=4, rim=4, outline=dark(c, 0.5))
        a.save("map/medal-%d" % count)


def shop():
    # Two pictures, because the seller stands between them.
    a = Art((176, 190), (352, 380))
    a.open(0, (0, 28))
    a.shadow(178, 326, 160, 22, 0.45)
    a.solid(box_path(70, 150, 212, 120, 12), "#6b3a5c", edge=0, rim=0, paint=a.down("#4a2550", "#8a5078"))
    a.close()
    a.save("map/shop-back")
    for who in ("cat", "seller"):
        a = Art((54, 54), (108, 108))
        bust(a, who, 54, 92, 0.88, "happy", "open")
        a.save("map/shop-" + who)
    a = Art((176, 190), (352, 380))
    a.open(0, (0, 28))
    wall = box_path(46, 148, 260, 178, 16) + "M82 170V262H270V170Z"
    a.solid(wall, "#fff3dc", edge=6, rim=10, outline="#8f2442", rule="e")
    a.fill(box_path(52, 270, 248, 50, 12), a.down("#ffb3cd", "#ff8db2"))
    for x in range(70, 290, 32):
        a.solid(heart(x + 8, 299, 8), "#fff6e3", edge=0, rim=0)
    a.solid(box_path(60, 260, 232, 20, 9), "#ffd28a", edge=5, rim=5)
    awning(a, 28, 118, 296, 46, 9)
    a.open(0, (112, -20), 1.0)
    cone(a)
    a.close()
    a.close()
    a.save("map/shop-front")
    # The shutter over the counter of a closed shop.
    a = Art((104, 44), (208, 88))
    a.solid(box_path(4, 4, 200, 80, 10), "#c9d3e8", edge=5, rim=5)
    for y in range(18, 82, 13):
        a.line("M10 %dH198" % y, "#7f8fb5", 3.5, 0.8)
        a.line("M10 %dH198" % (y + 3.5), WHITE, 2, 0.8)
    a.save("map/shop-shutter")


def sign_and_truck():
    a = Art((124, 110), (360, 320))
    a.open(0, (0, 66))
    truck(a)
    a.close()
    a.save("map/truck")
    a = Art((44, 44), (88, 88))
    a.disc(44, 44, 42, "#c8497c")
    a.disc(44, 44, 38, "#fff6e3")
    a.disc(44, 44, 32, a.down("#a9ecff", "#7fe3cf"))
    a.save("map/portrait-frame")
    # The portal to the next world.
    a = Art((230, 230), (460, 460))
    a.shadow(230, 430, 190, 20, 0.45)
    arch = "M30 430V230C30 70 430 70 430 230V430H352V236C352 150 108 150 108 236V430Z"
    a.solid(arch, "#f3a85c", edge=8, rim=13, outline="#7a4226")
    for i, c in enumerate((RED, YLW, GRN, BLU, PRP, ORG, RED, YLW, GRN)):
        t = math.pi * (1 - (i + 0.5) / 9)
        x, y = 230 + 161 * math.cos(t), 246 - 122 * math.sin(t)
        a.solid(ellipse_path(x, y, 21), c, edge=5, rim=6)
        a.shine(x - 6, y - 8, 6, 4)
    a.save("map/portal")
    a = Art((130, 150), (260, 300))
    a.fill("M4 298V120C4 -36 256 -36 256 120V298Z", a.glow("#fffde6", ("#ffc9f0", 0.35), ("#b98af0", 0.7), "#6a4fc9", cy=0.6, r=0.7))
    a.save("map/portal-light")
    a = Art((120, 120), (240, 240))
    for i in range(6):
        a.open(i * 60, (120, 120))
        a.fill("M6 -8C40 -40 80 -40 108 -6C80 -22 44 -18 14 12Z", WHITE, 0.55)
        a.close()
    a.save("map/portal-swirl")
    # The barrier before the portal.
    a = Art((150, 110), (300, 220))
    for x in (34, 240):
        a.solid(box_path(x, 40, 26, 170, 8), "#b5723a", edge=6, rim=6)
    for y, t in ((76, -5), (140, 4)):
        a.open(t, (150, y))
        d = box_path(-142, -22, 284, 44, 10)

        def bars():
            for i in range(-5, 6):
                a.fill("M%d 24l30 -48h22l-30 48Z" % (i * 52 - 20), "#ff4f6e")

        a.solid(d, "#fffaf0", edge=6, rim=7, inside=bars, outline="#8f2442")
        a.close()
    a.save("map/barrier")
    # The sign that announces further worlds.
    a = Art((220, 150), (440, 300))
    a.shadow(220, 286, 120, 12, 0.4)
    for x in (110, 306):
        a.solid(box_path(x, 120, 26, 168, 8), "#b5723a", edge=6, rim=6)
    a.solid(box_path(24, 30, 392, 156, 26), "#eda64c", edge=8, rim=12, outline="#7a4226")
    a.line("M44 84C160 78 280 90 398 84M44 136C160 130 300 142 398 136", "#c27f33", 5, 0.5)
    for x, y in ((54, 56), (386, 56), (54, 160), (386, 160)):
        a.disc(x, y, 7, "#7a4226")
    a.save("map/sign")


def write():
    nodes()
    locks()
    gate()
    shop()
    sign_and_truck()
