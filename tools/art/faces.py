"""The profile pictures that players can choose."""
from brush import *
from characters import bear, bunny, cat, cheeks, eyes, face, frog, mouth, pair


def child(skin, hair, back, front):
    """`back` and `front` draw the hair behind and in front of the face."""

    def draw(a):
        back(a, hair)
        face(a, skin, 38, 33)
        cheeks(a)
        front(a, hair)

    return draw


def tuft(d):
    return lambda a, hair: a.solid(d, hair, edge=2.4, rim=5)


FRINGE = "M-39 -34C-42 -62 -24 -76 0 -76C24 -76 42 -62 39 -34C35 -42 30 -49 24 -53C10 -44 -14 -44 -27 -54C-33 -49 -37 -42 -39 -34Z"
SIDE = "M-40 -38C-44 -66 -22 -82 4 -80C30 -78 42 -58 39 -38C36 -48 32 -54 26 -58C10 -60 -14 -56 -28 -46C-34 -44 -38 -42 -40 -38Z"


def curls(a, hair):
    for x, y, r in ((-38, -40, 13), (38, -40, 13), (-34, -60, 14), (34, -60, 14), (-16, -74, 15), (16, -74, 15)):
        a.solid(ellipse_path(x, y, r), hair, edge=2.4, rim=4)


def bun(a, hair):
    a.solid(ellipse_path(0, -84, 14), hair, edge=2.6, rim=5)
    a.solid(ellipse_path(0, -40, 42, 38), hair, edge=2.6, rim=5)


def plaits(a, hair):
    pair(lambda a: a.solid("M34 -40C50 -34 52 -8 44 4C38 8 32 4 32 -4Z", hair, edge=2.6, rim=4))(a)
    pair(lambda a: a.solid(ellipse_path(42, -2, 5), "#ff5f8f", edge=2, rim=2))(a)


def sailor(a, hair):
    tuft("M-39 -36C-40 -56 -26 -70 0 -70C26 -70 40 -56 39 -36C34 -46 28 -52 20 -54H-20C-28 -52 -34 -46 -39 -36Z")(a, hair)
    a.solid("M-38 -60C-34 -88 34 -88 38 -60C20 -70 -20 -70 -38 -60Z", "#1fa0f2", edge=2.6, rim=5)
    a.solid("M-10 -62C6 -70 40 -70 54 -56C40 -54 10 -56 -10 -62Z", "#1579c4", edge=2.4, rim=3)


def nothing(a, hair):
    pass


FACES = {
    "bear": (bear, "#ffe08a"),
    "bunny": (bunny, "#b7ecff"),
    "cat": (cat, "#c9f2b4"),
    "frog": (frog, "#ffc9dc"),
    "curls": (child("#a5653c", "#3b2230", curls, tuft(FRINGE)), "#ffe08a"),
    "bun": (child("#ffe0c4", "#e8a93c", bun, tuft(SIDE)), "#b7ecff"),
    "plaits": (child("#e9b084", "#5b3226", plaits, tuft(FRINGE)), "#c9f2b4"),
    "sailor": (child("#ffd5b5", "#c9602c", nothing, sailor), "#ffc9dc"),
}


def write():
    for name, (head, ground) in FACES.items():
        a = Art((100, 100))
        round_view = ellipse_path(50, 50, 50)
        a.fill(round_view, a.down(light(ground, 0.4), ground))
        a.add("<g %s>" % a.clip(round_view))
        a.open(0, (50, 86), 0.84)
        head(a)
        for draw, height in ((eyes("open"), -62 if name == "frog" else -34), (mouth("smile"), -12)):
            a.open(0, (0, height))
            draw(a)
            a.close()
        a.close()
        a.close()
        a.save("faces/" + name)
    a = Art((96, 96))  # marks the selected picture
    a.line(ellipse_path(48, 48, 43), "#2f7a22", 9)
    a.line(ellipse_path(48, 48, 43), "#8df04f", 5)
    a.save("ui/face-mark")
