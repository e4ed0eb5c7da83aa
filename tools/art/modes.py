"""The pictures of the popups before and after a level."""
import boss
from brush import *
from notices import bust, scene
from obstacles import cherry, sprinkled
from pieces import piece
from ui import heart


def sundae_cone(a, x, y, scale=1, turn=0):
    """A cone with three scoops; x, y is its tip."""
    a.open(turn, (x, y), scale)
    a.solid(round_path([(-24, -58), (24, -58), (0, 0)], 6), "#eda64c", edge=3, rim=5)
    a.line("M-14 -52L6 -16M2 -54L14 -34M14 -52L-6 -16M-2 -54L-14 -34", "#b5743f", 2, 0.7)
    for sx, sy, c in ((-12, -70, "#ff7fa8"), (12, -70, "#7fe3cf"), (0, -92, "#fff3d0")):
        a.solid(ellipse_path(sx, sy, 17), c, edge=3, rim=5)
        a.shine(sx - 6, sy - 7, 5, 3)
    a.disc(0, -111, 5, "#f5324f")
    a.close()


def star(a, x, y, size, turn=0):
    a.open(turn, (x, y))
    a.solid(star_path(0, 0, size, size * 0.52, radius=size * 0.2), "#ffd21f", edge=3, rim=5)
    a.shine(-size * 0.3, -size * 0.35, size * 0.16, size * 0.1)
    a.close()


def stars(a):
    bust(a, "seller", 130, 146, 0.95, "happy", "open")
    star(a, 52, 84, 30, -14)
    star(a, 208, 84, 30, 14)
    star(a, 84, 34, 17, -8)
    star(a, 178, 34, 17, 8)


def orders(a):
    bust(a, "cat", 54, 142, 0.78, "happy", "smile", -3)
    bust(a, "bear", 118, 142, 0.86, "happy", "open")
    a.solid(
        "M176 22H224C238 22 246 32 246 46V98C246 112 238 120 224 120H182C178 126 168 130 160 130C166 124 166 118 166 112V46C166 32 166 22 176 22Z",
        "#fffaf0",
        edge=3,
        rim=4,
        outline="#c8497c",
    )
    sundae_cone(a, 206, 112, 0.68)


def crab(a, who="captain", looks="angry", says="grin", claws=(-140, (144, -138), -166)):
    boss.SHELL, boss.BELLY, hat = boss.SKINS[who]
    a.open(0, (130, 148), 0.6)
    for s in (1, -1):
        a.open(0, scale=(s, 1))
        a.open(claws[0], (84, -78))
        boss.arm(a)
        a.close()
        a.open(claws[2], claws[1], 0.86)
        boss.claw(False)(a)
        a.close()
        a.close()
    for s in (-1, 1):
        a.open(0, (s * 40, -148), (s, 1))
        boss.eye(looks)(a)
        a.close()
    a.open(0, (0, -40))
    boss.shell(a)
    a.close()
    a.open(0, (0, -156), 0.8)
    hat(a)
    a.close()
    a.open(0, (0, -98 if says == "grin" else -110))
    boss.mouth(says)(a)
    a.close()
    boss.bucket(a)
    a.close()


def beaten(a, who="captain"):
    crab(a, who, "dizzy", "sad", (-40, (134, -24), -20))
    a.line("M212 136L228 30", "#9a5a26", 5)
    a.solid("M228 30C212 20 200 40 184 30L180 62C196 72 208 52 223 62Z", "#fffaf0", edge=3, rim=4, outline="#a8698f")


def cherries(a):
    bust(a, "frog", 76, 142, 0.86, "happy", "open")
    for x, y, s in ((122, 24, 0.44), (176, 34, 0.52), (136, 80, 0.52)):
        a.open(0, (x, y), s)
        cherry(a)
        a.close()


def picnic(a):
    bust(a, "bunny", 60, 142, 0.8, "happy", "smile", -3)
    a.solid("M108 132L132 104H248L262 132V160H100Z", "#ff7fa8", edge=3, rim=5)
    for x in range(126, 260, 34):
        a.line("M%s 106L%s 150" % (x, x - 14), WHITE, 8, 0.75)
    for x, t in ((146, -8), (182, 2), (218, 8)):
        sundae_cone(a, x, 124, 0.72, t)


def collection(a):
    bust(a, "bear", 66, 142, 0.86, "happy", "smile")
    # Two cells free of their pieces, and one that still has its strawberry on the jelly.
    for layer, x, y, t in ((2, 122, 28, -6), (1, 182, 20, 6), (2, 156, 80, 3)):
        a.open(t, (x, y), 0.46)
        sprinkled(a, layer)
        a.close()
    piece(a, "red", 0.34, (184 - 64, 109 - 64))


def unpacking(a):
    bust(a, "cat", 66, 142, 0.86, "happy", "open")
    piece(a, "red", 0.5, (144 - 64, 50 - 64))
    piece(a, "ylw", 0.5, (196 - 64, 52 - 64))
    a.solid(box_path(122, 74, 106, 70, 7), "#e0a45c", edge=3, rim=6)
    for y in (96, 120):
        a.line("M126 %sH224" % y, "#9a5a26", 2.6, 0.8)
    a.line("M134 136L216 82M216 136L134 82", "#9a5a26", 13)
    a.line("M134 136L216 82M216 136L134 82", "#f7c27e", 8)
    a.open(9, (236, 90))
    a.solid(box_path(-6, -50, 14, 100, 5), "#e0a45c", edge=3, rim=4)
    a.close()


def broken(a, x, y, size, turn=0):
    """A heart in two halves."""
    whole = heart(0, 0, size)
    crack = [(-0.05, -1.2), (0.12, -0.5), (-0.14, -0.15), (0.14, 0.2), (0, 1.1)]
    edge = "".join("L%s %s" % (num(px * size), num(py * size)) for px, py in crack)
    a.open(turn, (x, y))
    for s in (-1, 1):
        a.open(s * 9, (s * size * 0.13, 0))
        a.add("<g %s>" % a.clip("M%s %s%sL%s %sZ" % (num(s * size * 2), num(-size * 1.2), edge, num(s * size * 2), num(size * 1.1))))
        a.solid(whole, "#ff3d63", edge=3, rim=5)
        if s < 0:
            a.shine(-size * 0.5, -size * 0.45, size * 0.2, size * 0.13, -40)
        a.close()
        a.close()
    a.close()


def dropped(a):
    bust(a, "seller", 92, 142, 0.92, "worried", "sad")
    a.solid("M150 142C154 126 170 132 178 126C190 118 204 130 214 130C228 130 234 138 236 146H146Z", "#ff7fa8", edge=3, rim=5)
    a.solid(round_path([(168, 74), (216, 84), (186, 132)], 6), "#eda64c", edge=3, rim=5)
    a.line("M176 82L190 116M192 82L196 106M206 90L182 104", "#b5743f", 2, 0.7)


def no_lives(a):
    bust(a, "frog", 130, 142, 0.88, "worried", "sad")
    broken(a, 48, 78, 24, -12)
    broken(a, 212, 78, 24, 12)
    for x, t in ((84, -6), (176, 6)):
        a.open(t, (x, 34))
        a.line(heart(0, 0, 15), "#c8497c", 3, 0.7, 'stroke-dasharray="6 7"')
        a.close()


def write():
    scene("mode-basic", stars, "#ffe6b0")
    scene("mode-fulfill-orders", orders, "#bdeeff")
    scene("mode-boss", crab, "#ffc9a0")
    scene("mode-gather", cherries, "#d5f5c9")
    scene("mode-harvest", picnic, "#d5f5c9")
    scene("mode-collection", collection, "#ffd9c9")
    scene("mode-unpacking", unpacking, "#e3d6fa")
    scene("level-lost", dropped, "#d9d2f2")
    scene("no-lives", no_lives, "#d9d2f2")
    scene("boss-beaten", beaten, "#d5f5c9")
    for theme, who in boss.OF_THEMES.items():
        scene("mode-boss-" + theme, lambda a: crab(a, who), "#ffc9a0")
        scene("boss-beaten-" + theme, lambda a: beaten(a, who), "#d5f5c9")
    # The stamp for a new high score. The margin avoids jagged edges, since the game rotates it.
    a = Art((144, 64), border=(26, 24, 26, 24))
    a.solid(box_path(4, 4, 136, 56, 12), "#ff5f8f", edge=3, rim=5)
    a.line(box_path(10, 10, 124, 44, 8), WHITE, 2, 0.75)
    a.save("ui/stamp")
