"""The pictures of the popups for ice-cream shops, and of those that ask about ratings, support and notifications."""
from backgrounds import awning
from brush import *
from notices import bust, scene
from obstacles import cone
from rewards import gem
from ui import gift, star


def stall(a, x, y, scale=1, is_open=True):
    """The shop front. x, y is the centre of its lower edge."""
    a.open(0, (x, y), scale)
    a.shadow(0, 0, 74, 8, 0.35)
    a.solid(box_path(-62, -96, 124, 96, 8), "#fff0cf", edge=3, rim=5)
    if is_open:
        a.solid(box_path(-48, -72, 96, 36, 5), "#5a3564", edge=2.6, rim=0, outline="#7a4226")
        a.add("<g %s>" % a.clip("M-48 -120H48V-36H-48Z"))
        bust(a, "seller", 0, -38, 0.4, "happy", "open")
        a.close()
        a.solid(box_path(-56, -38, 112, 9, 4), "#eda64c", edge=2.4, rim=3)
    else:
        a.solid(box_path(-48, -72, 96, 42, 5), "#ff9dbd", edge=2.6, rim=3)
        for i in range(1, 4):
            a.line("M-46 %dH46" % (-72 + i * 10.5), "#c8497c", 2, 0.6)
    a.open(0, (-74, -108), 0.67)
    awning(a, 0, 0, 220, 46)
    a.close()
    a.close()


def shop_new(a):
    stall(a, 130, 142, 1.0)
    for x, y, c in ((34, 46, RED), (60, 30, YLW), (204, 32, BLU), (230, 50, GRN)):
        a.line("M%s %sQ%s %s %s 142" % (x, y + 16, x + 6, y + 60, x), "#7a4226", 1.6, 0.6)
        a.solid(ellipse_path(x, y, 14, 17), c, edge=2.4, rim=4)
        a.shine(x - 5, y - 6, 4, 3)


def shop_locked(a):
    stall(a, 98, 142, 0.95, False)
    a.solid(ellipse_path(204, 82, 36), "#fff6e3", edge=4, rim=5, outline="#c8497c")
    for i in range(4):
        a.open(i * 90, (204, 82))
        a.line("M0 -27V-23", "#c8497c", 3.4)
        a.close()
    a.line("M204 82V62M204 82L219 90", "#7a4226", 4.6)
    a.disc(204, 82, 4, "#f5324f")


def shop_stop(a):
    bust(a, "seller", 84, 136, 0.9, "worried", "sad")
    a.open(0, (144, 42), 0.72)
    gift(a, "#d98a4e", "#7ad9c8")
    a.close()


def rating(a):
    bust(a, "cat", 130, 142, 0.82, "happy", "open")
    for x, y, r, turn in ((36, 92, 17, -18), (72, 46, 20, -8), (130, 26, 23, 0), (188, 46, 20, 8), (224, 92, 17, 18)):
        a.open(turn, (x, y))
        star(a, 0, 0, r)
        a.close()


def support(a):
    bust(a, "bunny", 82, 136, 0.85, "open", "small")
    a.solid(box_path(136, 56, 92, 64, 8), "#fff6e3", edge=3.4, rim=4, outline="#c8497c")
    a.line("M140 62L182 94L224 62", "#c8497c", 3.6)
    a.open(0, (182, 98))
    a.solid("M0 10C-16 0 -12 -12 0 -5C12 -12 16 0 0 10Z", "#f5324f", edge=2, rim=2)
    a.close()


def bell(a):
    bust(a, "frog", 78, 136, 0.85, "happy", "smile")
    a.open(10, (184, 84))
    a.disc(0, 34, 9, "#c9770c")
    a.solid("M-34 26C-24 16 -26 -6 -22 -18C-16 -36 16 -36 22 -18C26 -6 24 16 34 26Z", YLW, edge=3.4, rim=6, outline="#a85a0a")
    a.solid(ellipse_path(0, -34, 6), YLW, edge=3, rim=2, outline="#a85a0a")
    a.shine(-10, -12, 5, 11, 12)
    a.close()
    for x, d in ((140, "M138 58Q128 78 136 100"), (232, "M226 50Q240 70 234 96")):
        a.line(d, "#ff8a14", 4, 0.8)


def write():
    scene("shop-new", shop_new)
    scene("shop-locked", shop_locked, "#d9d2f2")
    scene("shop-stop", shop_stop, "#ffd9c9")
    scene("rating", rating, "#ffe9a8")
    scene("support", support, "#ffd6e4")
    scene("bell", bell)

    # The progress bar of the shop: an empty cone for each remaining level, a filled one for each completed level.
    a = Art((64, 64), (128, 128))
    a.solid(ellipse_path(64, 64, 58), "#e9d2ea", edge=6, rim=7, outline="#7a4a86")
    a.open(0, (0, 0), alpha=0.45)
    a.solid(round_path([(44, 64), (84, 64), (64, 108)], 5), "#b09ab8", edge=4, rim=0)
    a.line(ellipse_path(64, 46, 21), "#7a4a86", 5, 0.9, 'stroke-dasharray="9 10"')
    a.close()
    a.save("gates/shop-empty")
    a = Art((64, 64), (128, 128))
    a.solid(ellipse_path(64, 64, 58), "#bff0ff", edge=6, rim=7, outline="#1f7f9f")
    a.solid(round_path([(42, 62), (86, 62), (64, 110)], 5), "#eda64c", edge=4, rim=5)
    a.solid(ellipse_path(64, 44, 24), "#ff7fa8", edge=4, rim=7)
    a.shine(55, 34, 7, 4)
    a.disc(64, 19, 6, "#f5324f")
    a.save("gates/shop-full")
