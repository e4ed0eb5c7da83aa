"""The pictures of short messages."""
from brush import *
from backgrounds import truck
from characters import CAST, eyes, mouth
from ui import gift, heart

SIZE = (260, 150)


def bust(a, who, x, y, scale=1, look="open", says="smile", turn=0):
    """Head and shoulders. x, y is the centre of the lower edge."""
    head, torso = CAST[who][:2]
    a.open(turn, (x, y), scale)
    a.open(0, (0, 34))
    torso(a)
    a.close()
    head(a)
    for draw, height in ((eyes(look), -62 if who == "frog" else -34), (mouth(says), -12)):
        a.open(0, (0, height))
        draw(a)
        a.close()
    a.close()


def scene(name, draw, ground="#bdeeff", folder="notices/"):
    a = Art(SIZE)
    hill = "M14 150C-8 96 30 34 92 24C150 0 226 22 244 74C256 104 252 132 246 150Z"
    a.fill(hill, a.down(light(ground, 0.6), ground))
    a.add("<g %s>" % a.clip(hill + "M0 0H260V150H0Z"))
    draw(a)
    a.close()
    a.save(folder + name)


def television(a, x, y, screen, inside):
    a.line("M%s %sl-14 -20M%s %sl16 -18" % (x - 4, y - 40, x + 4, y - 40), "#7a4226", 4)
    a.solid(box_path(x - 52, y - 42, 104, 84, 18), "#ff7fa8", edge=3, rim=6)
    a.solid(box_path(x - 42, y - 33, 84, 58, 12), screen, edge=3, rim=0, inside=lambda: inside(a, x, y - 4))
    for i, c in enumerate((YLW, GRN)):
        a.disc(x + 20 + i * 14, y + 33, 4, c)


def no_internet(a):
    bust(a, "bear", 72, 126, 0.92, "worried", "sad")
    a.line("M118 142C140 148 150 128 148 108", "#7a4226", 6)
    a.solid(box_path(137, 80, 22, 28, 6), "#ffd21f", edge=2.6, rim=4)
    a.line("M143 80V70M153 80V70", "#7a4226", 4)
    a.line("M230 20C232 36 216 34 212 44", "#7a4226", 6)
    a.solid(box_path(196, 44, 30, 26, 7), "#8fd9ff", edge=2.6, rim=4)
    a.disc(205, 62, 2.6, "#2b3f78")
    a.disc(217, 62, 2.6, "#2b3f78")
    for turn in (-30, 0, 30):
        a.open(turn, (174, 74))
        a.line("M0 -16V-26", "#ff8a14", 4)
        a.close()


def video(a):
    bust(a, "cat", 70, 130, 0.9, "happy", "open")
    television(a, 176, 96, "#8fd9ff", lambda a, x, y: a.fill(round_path([(x - 12, y - 16), (x + 18, y), (x - 12, y + 16)], 5), WHITE))


def video_error(a):
    def snow(a, x, y):
        for i in range(7):
            a.line("M%s %sh%s" % (x - 40 + (i * 17) % 30, y - 26 + i * 9, 40 - (i * 11) % 20), WHITE, 3, 0.55)

    bust(a, "cat", 70, 130, 0.9, "worried", "sad")
    television(a, 176, 96, "#8a93b8", snow)


def purse(a):
    bust(a, "bunny", 82, 132, 0.85, "worried", "small")
    a.solid("M134 104C130 84 222 84 218 104C232 146 206 148 176 148C146 148 120 146 134 104Z", "#f2455c", edge=3, rim=7)
    a.line("M136 103C156 92 196 92 216 103", "#ffd21f", 8)
    a.line("M136 103C156 92 196 92 216 103", "#b97a10", 2)
    a.disc(171, 92, 6, "#ffd21f")
    a.disc(182, 92, 6, "#ffd21f")
    # The missing coin.
    a.line(ellipse_path(176, 54, 20), "#c98a4a", 3.4, 0.8, 'stroke-dasharray="7 8"')


def order(a):
    bust(a, "seller", 92, 138, 0.9, "happy", "smile")
    a.solid(round_path([(158, 84), (206, 84), (182, 142)], 6), "#eda64c", edge=3, rim=5)
    for x, y, c in ((170, 72, "#ff7fa8"), (194, 72, "#7fe3cf"), (182, 50, "#fff3d0")):
        a.solid(ellipse_path(x, y, 17), c, edge=3, rim=5)
        a.shine(x - 6, y - 7, 5, 3)
    a.disc(182, 31, 5, "#f5324f")


def update(a):
    a.open(0, (14, 26), 0.5)
    truck(a)
    a.close()
    a.solid(round_path([(208, 22), (240, 56), (221, 56), (221, 88), (195, 88), (195, 56), (176, 56)], 6), "#57c930", edge=3, rim=6)


def lives(a):
    bust(a, "frog", 130, 138, 0.85, "happy", "open")
    for x, y, s, t in ((44, 74, 17, -14), (84, 40, 19, -6), (176, 40, 19, 6), (216, 74, 17, 14)):
        a.open(t, (x, y))
        a.solid(heart(0, 0, s), "#ff3d63", edge=2.6, rim=4)
        a.shine(-s * 0.45, -s * 0.4, s * 0.22, s * 0.14, -40)
        a.close()


def friends(a):
    bust(a, "bunny", 66, 132, 0.8, "happy", "smile", -4)
    bust(a, "cat", 194, 132, 0.8, "happy", "smile", 4)
    bust(a, "bear", 130, 140, 0.9, "happy", "open")


def goodbye(a):
    bust(a, "bear", 118, 138, 0.95, "worried", "small")
    a.open(32, (176, 96))
    a.solid("M-11 58C-15 30 -19 10 -17 -4C-15 -22 15 -22 17 -4C19 10 13 36 13 62Z", "#c9874c", edge=2.6, rim=4)
    a.disc(0, 2, 7.5, "#ffe6c4", 6.5)
    for x, y in ((-9, -8), (0, -12), (9, -8)):
        a.disc(x, y, 3, "#ffe6c4")
    a.close()
    a.line("M204 66Q214 74 213 88M216 58Q228 72 227 90", "#7a4226", 3.4, 0.6)


def skip(a):
    bust(a, "seller", 82, 138, 0.9, "happy", "open")
    for x in (152, 190):
        a.solid(round_path([(x, 58), (x + 40, 92), (x, 126)], 7), "#ff9420", edge=3, rim=6)


def pause(a):
    """A bear who rests below a sunshade."""
    a.line("M182 36L166 150", "#b5743f", 6)
    a.open(10, (181, 36), 0.9)
    top = "M-72 14C-66 -34 66 -34 72 14C58 4 40 4 26 14C12 4 -12 4 -26 14C-40 4 -58 4 -72 14Z"

    def stripes():
        for x in (-1, 1):
            a.fill("M0 -24L%s 20H%sZ" % (x * 28, x * 72), WHITE)

    a.solid(top, "#ff7fa8", edge=3, rim=5, inside=stripes)
    a.disc(0, -23, 4.5, "#ffd21f")
    a.close()
    bust(a, "bear", 88, 138, 0.95, "closed", "smile")
    a.solid(box_path(172, 138, 66, 11, 5), "#eda64c", edge=3, rim=3)
    a.open(4, (208, 116))
    a.line("M4 -18L14 -46", "#f5324f", 4)
    a.solid("M-15 -22H15L11 22H-11Z", "#bdeeff", edge=3, rim=4, inside=lambda: a.fill("M-20 -10H20V30H-20Z", "#ff9a3c"), outline="#1f7f9f")
    a.close()


def melted(a):
    bust(a, "cat", 78, 138, 0.9, "worried", "small")
    a.solid("M126 144C130 128 148 136 156 130C168 122 196 120 210 130C222 136 236 130 240 146Z", "#7fe3cf", edge=3, rim=5)
    a.open(-6, (184, 132))
    a.solid(round_path([(-26, -56), (26, -56), (16, 0), (-16, 0)], 6), "#ff9dbd", edge=3, rim=5)
    a.solid("M-32 -54C-34 -84 34 -84 32 -54C32 -40 24 -42 22 -52C18 -34 10 -34 6 -50C2 -28 -10 -30 -10 -50C-14 -40 -30 -36 -32 -54Z", "#fff3d0", edge=3, rim=5)
    a.shine(-12, -68, 7, 4)
    a.close()


def delivery(a):
    bust(a, "seller", 88, 138, 0.9, "happy", "open")
    a.open(0, (142, 36), 0.78)
    gift(a, "#ffb02e", "#ff5f8f")
    a.close()


def write():
    scene("no-internet", no_internet, "#d9d2f2")
    scene("video", video)
    scene("video-error", video_error, "#d9d2f2")
    scene("purse", purse, "#ffd9c9")
    scene("order", order, "#ffd3df")
    scene("update", update)
    scene("lives", lives, "#ffd3df")
    scene("friends", friends, "#d5f5c9")
    scene("goodbye", goodbye, "#ffe6b0")
    scene("skip", skip, "#ffe6b0")
    scene("pause", pause, "#bdeeff")
    scene("melted", melted, "#ffd9c9")
    scene("delivery", delivery, "#d5f5c9")
