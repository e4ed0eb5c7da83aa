"""The panels of tutorials: a small board on which a hand demonstrates a move. Each is a looping rig with its template,
except for the gather mode's, which consists of three pictures."""
import json
import os
from brush import *
from rigs import write_rig
from tutorials import TIP

CELL = 58
LETTERS = {"r": "red", "b": "blu", "g": "grn", "p": "prp", "o": "org", "y": "ylw"}
CLEAR, FULL = "#ffffff00", "#ffffff"


class Lesson:
    """An animated panel. Cells are (column, row) from the lower left; times are in seconds."""

    def __init__(self, rows, length=4.4, left=0):
        self.length, self.left = length, left
        self.columns, self.rows = len(rows[0]), len(rows)
        self.bones, self.slots, self.skin = [{"Name": "root", "ScaleX": 1.06, "ScaleY": 1.06}], [], {}
        self.tracks, self.at = {}, {}
        for y in range(self.rows):
            for x in range(self.columns):
                self.thing("ground%d%d" % (x, y), "board/cell-" + "ab"[(x + y) % 2], (x, y), stays=True)
        for y, row in enumerate(reversed(rows)):
            for x, letter in enumerate(row):
                if letter in LETTERS:
                    self.at[x, y] = self.thing("piece%d%d" % (x, y), "board/piece-" + LETTERS[letter], (x, y))

    def place(self, cell):
        x, y = cell
        return (x - (self.columns - 1) / 2) * CELL + self.left, (y - (self.rows - 1) / 2) * CELL

    def thing(self, name, sprite, cell=None, at=None, scale=1, stays=False, shown=True, joint=None, **others):
        """`others` are alternative drawings by name."""
        x, y = at or self.place(cell)
        self.bones.append({"Name": name, "Parent": "root", "X": x, "Y": y})
        self.slots.append({"Name": name, "Bone": name, **({"Drawing": "first"} if shown else {})})
        size = {} if scale == 1 else {"ScaleX": scale, "ScaleY": scale}
        size.update({"Joint": joint} if joint else {})
        self.skin[name] = {k: {"Sprite": s, **size} for k, s in {"first": sprite, **others}.items()}
        if not stays:
            self.key(name, "Color", 0, CLEAR)
            self.key(name, "Color", 0.25, FULL)
        return name

    def key(self, name, kind, time, *value):
        self.tracks.setdefault(name, {}).setdefault(kind, []).append([round(time, 3), *value])

    def last(self, name, kind, otherwise):
        keys = self.tracks.get(name, {}).get(kind)
        return keys[-1][1:3] if keys else otherwise

    def go(self, name, start, end, dx, dy, way="smooth"):
        x, y = self.last(name, "Move", (0, 0))
        self.key(name, "Move", start, x, y, way)
        self.key(name, "Move", end, x + dx, y + dy)

    def size(self, name, *keys):
        for time, scale, *way in keys:
            wide, high = scale if isinstance(scale, tuple) else (scale, scale)
            self.key(name, "Scale", time, wide, high, *way)

    def swap(self, start, a, b):
        """Animates the hand dragging a piece from one cell to another."""
        (ax, ay), (bx, by) = self.place(a), self.place(b)
        hand = self.thing("hand", "tutorials/hand", at=(ax, ay), joint=TIP)
        self.tracks[hand]["Color"] = [[0, CLEAR], [start - 0.5, CLEAR], [start - 0.25, FULL], [start + 0.6, FULL], [start + 0.85, CLEAR]]
        self.key(hand, "Move", 0, 12, -18)
        self.key(hand, "Move", start - 0.3, 12, -18, "in")
        self.key(hand, "Move", start - 0.08, 0, 0)
        self.go(hand, start, start + 0.4, bx - ax, by - ay)
        self.key(hand, "Move", start + 0.85, bx - ax + 14, by - ay - 20)
        self.size(hand, (0, 1.1), (start - 0.3, 1.1, "in"), (start - 0.08, 0.94), (start + 0.5, 0.94), (start + 0.85, 1.1))
        first, second = self.at[a], self.at[b]
        self.go(first, start, start + 0.4, bx - ax, by - ay)
        self.go(second, start, start + 0.4, ax - bx, ay - by)
        self.at[a], self.at[b] = second, first

    def pop(self, time, *cells):
        for i, cell in enumerate(cells):
            name = self.at.pop(cell)
            self.size(name, (time, 1), (time + 0.1, 1.22, "in"), (time + 0.26, 0))
            flash = self.thing("flash%d" % len(self.bones), "effects/burst", cell, shown=False)
            self.tracks[flash] = {}
            self.key(flash, "Drawing", 0, "")
            self.key(flash, "Drawing", time + 0.1, "first")
            self.key(flash, "Drawing", time + 0.5, "")
            self.key(flash, "Color", time + 0.1, FULL)
            self.key(flash, "Color", time + 0.5, CLEAR)
            self.size(flash, (time + 0.1, 0.12, "out"), (time + 0.5, 0.62))

    def fly(self, time, cell, to, size=0.55):
        """Animates the collection of a piece."""
        name = self.at.pop(cell)
        x, y = self.place(cell)
        self.size(name, (time, 1), (time + 0.14, 1.25, "smooth"), (time + 0.62, size), (time + 0.72, 0))
        self.key(name, "Move", time, *self.last(name, "Move", (0, 0)))
        base = next(b for b in self.bones if b["Name"] == name)
        self.key(name, "Move", time + 0.14, *self.last(name, "Move", (0, 0)), "in")
        self.key(name, "Move", time + 0.66, to[0] - base["X"], to[1] - base["Y"])

    def refill(self, time, letters):
        """Animates the fall of the pieces above gaps and of new ones. `letters` are the new ones, column by column."""
        new = iter(letters)
        for x in range(self.columns):
            gaps = 0
            for y in range(self.rows):
                if (x, y) not in self.at:
                    gaps += 1
                elif gaps:
                    name = self.at.pop((x, y))
                    self.at[x, y - gaps] = name
                    self.go(name, time, time + 0.1 + 0.08 * gaps, 0, -CELL * gaps, "in")
            for i in range(gaps):
                cell = (x, self.rows - gaps + i)
                name = self.thing("new%d" % len(self.bones), "board/piece-" + LETTERS[next(new)], cell)
                self.tracks[name]["Color"] = [[0, CLEAR], [time + 0.08 * i, CLEAR], [time + 0.14 + 0.08 * i, FULL]]
                self.key(name, "Move", 0, 0, CELL * 0.9)
                self.key(name, "Move", time + 0.08 * i, 0, CELL * 0.9, "in")
                self.key(name, "Move", time + 0.26 + 0.04 * i, 0, 0)
                self.at[cell] = name

    def hop(self, name, time):
        self.size(name, (time, 1), (time + 0.1, (1.1, 0.88)), (time + 0.26, (0.93, 1.1)), (time + 0.42, 1))
        self.go(name, time + 0.1, time + 0.24, 0, 13, "out")
        self.go(name, time + 0.24, time + 0.4, 0, -13, "in")

    def change(self, name, time, drawing):
        self.key(name, "Drawing", 0, "first") if "Drawing" not in self.tracks.get(name, {}) else None
        self.key(name, "Drawing", time, drawing)

    def save(self, name):
        bones, slots = {}, {}
        for thing, tracks in self.tracks.items():
            for kind, keys in tracks.items():
                if kind == "Color":
                    # All pieces fade out together at the end of the loop.
                    end = keys[-1][1]
                    keys += [[self.length - 0.3, end], [self.length, CLEAR]] if keys[-1][0] < self.length - 0.3 else []
                target = slots if kind in ("Color", "Drawing") else bones
                target.setdefault(thing, {})[kind] = sorted(keys, key=lambda k: k[0])
        os.makedirs(os.path.join(ROOT, "..", "rigs", "lessons"), exist_ok=True)
        folder = os.path.join(ROOT, "..", "templates", "tutorials", "lessons")
        os.makedirs(folder, exist_ok=True)
        with open(os.path.join(folder, name + ".json"), "w") as f:
            f.write('{"Use": "tutorials/lesson", "Components": {"UiSkeleton": {"Rig": "lessons/%s"}}}\n' % name)
        write_rig(
            "lessons/" + name,
            {
                "Bones": self.bones,
                "Slots": self.slots,
                "Skins": {"default": self.skin},
                "Animations": {"lesson": {"Length": self.length, "Bones": bones, "Slots": slots}},
            },
        )


def combine():
    a = Lesson(["ybgop", "gprby", "bogyr"])
    for cell, sprite in (((1, 1), "line-clear-horizontal-red"), ((2, 1), "line-clear-vertical-blu")):
        a.skin[a.at[cell]]["first"] = {"Sprite": "powerups/" + sprite}
    a.swap(1.1, (1, 1), (2, 1))
    for name, turn, high in (("across", 0, 0.8), ("upright", 90, 0.8)):
        beam = a.thing(name, "effects/beam", (2, 1), shown=False)
        a.tracks[beam] = {}
        a.key(beam, "Rotate", 0, turn)
        for time, drawing in ((0, ""), (1.55, "first"), (2.1, "")):
            a.key(beam, "Drawing", time, drawing)
        a.key(beam, "Color", 1.75, FULL)
        a.key(beam, "Color", 2.1, CLEAR)
        long = 2.4 if turn == 0 else 1.5
        a.size(beam, (1.55, (0.1, high), "out"), (1.8, (long, high)), (2.1, (long, 0.1)))
    a.pop(1.5, (2, 1), (1, 1))
    a.pop(1.65, (3, 1), (2, 0), (2, 2))
    a.pop(1.75, (0, 1), (4, 1))
    a.refill(2.15, "gboyrpgbo")
    a.save("combine-specials")


def friend(a, sprite, wish, scale=1.22):
    """A character beside the board, with an order in a speech bubble."""
    name = a.thing("friend", sprite, at=(122, -34), scale=scale)
    a.thing("bubble", "ui/order-bubble", at=(122, 50))
    a.thing("wish", wish, at=(122, 56), scale=0.85)
    return name


def please(a, name, time):
    done = a.thing("done", "ui/checkmark", at=(148, 38), scale=0.8)
    a.size(done, (0, 0), (time, 0, "out"), (time + 0.18, 1.3, "smooth"), (time + 0.3, 1))
    a.hop(name, time)


def crates():
    a = Lesson(["gyro", "rrb.", "obyp"], left=-66)
    bear = friend(a, "faces/cat", "board/piece-ylw")
    a.at[3, 1] = a.thing("inside", "board/piece-ylw", (3, 1))
    box = a.thing("box", "obstacles/crate-1", (3, 1), open="obstacles/crate-0")
    a.swap(1.1, (2, 2), (2, 1))
    a.pop(1.6, (0, 1), (1, 1), (2, 1))
    for i, turn in enumerate((0, 9, -8, 6, 0)):
        a.key(box, "Rotate", 1.66 + i * 0.06, turn)
    a.size(box, (1.66, 1), (1.8, 1.2, "in"), (2.0, 0))
    a.fly(2.0, (3, 1), (122, 56))
    a.refill(2.4, "pbgr")
    please(a, bear, 2.75)
    a.save("unpackin-mode")


def cones():
    a = Lesson(["gybo", "yg.p", "rrbr"], left=-66)
    rabbit = friend(a, "faces/bunny", "obstacles/harvest-collector")
    zone = a.thing("zone", "obstacles/honey-full", (2, 0))
    a.slots.insert(12, a.slots.pop())
    a.at[2, 1] = a.thing("cone", "obstacles/harvest-collector", (2, 1))
    a.swap(1.1, (3, 0), (2, 0))
    a.pop(1.6, (0, 0), (1, 0), (2, 0))
    a.refill(1.9, "pbg")
    a.fly(2.4, (2, 0), (122, 56), 0.62)
    a.key(zone, "Color", 2.4, FULL)
    a.key(zone, "Color", 2.7, CLEAR)
    a.refill(2.8, "o")
    please(a, rabbit, 3.1)
    a.save("harvest-mode")


def jelly():
    a = Lesson(["gybo", "ppgp", "obyr"], left=-66)
    frog = friend(a, "faces/frog", "obstacles/jelly-1")
    layers = [a.thing("jelly%d" % x, "obstacles/jelly-1", (x, 1)) for x in range(3)]
    for name in layers:
        slot = next(s for s in a.slots if s["Name"] == name)
        a.slots.remove(slot)
        a.slots.insert(12, slot)
    a.swap(1.1, (3, 1), (2, 1))
    a.pop(1.6, (0, 1), (1, 1), (2, 1))
    for x, name in enumerate(layers):
        a.at[x, 1] = name
        a.fly(1.85 + x * 0.1, (x, 1), (122, 56), 0.6)
    a.refill(2.4, "ybg")
    please(a, frog, 2.75)
    a.save("collect-mode")


def boss():
    a = Lesson(["gybo", "bbgb", "opyr"], left=-66)
    crab = friend(a, "characters/boss/captain/portrait", "board/piece-blu", 1.3)
    a.swap(1.1, (3, 1), (2, 1))
    for x in range(3):
        a.fly(1.6 + x * 0.12, (x, 1), (122, -30), 0.7)
        hit = 2.27 + x * 0.12
        star = a.thing("hit%d" % x, "effects/burst", at=(108 + 14 * x, -44 + 12 * x), shown=False)
        a.tracks[star] = {"Drawing": [[0, ""], [hit, "first"], [hit + 0.35, ""]], "Color": [[hit, FULL], [hit + 0.35, CLEAR]]}
        a.size(star, (hit, 0.2, "out"), (hit + 0.35, 0.8))
    for i, turn in enumerate((0, 12, -11, 10, -8, 5, 0)):
        a.key(crab, "Rotate", 2.26 + i * 0.08, turn)
    a.size(crab, (2.26, 1), (2.36, (1.12, 0.86)), (2.5, (0.94, 1.08)), (2.7, 1))
    a.refill(2.1, "ogp")
    a.save("boss-intro")


THINGS = {
    "c": "obstacles/gather-target",
    "t": "obstacles/gather-collector",
    "f": "obstacles/gather-collector-full",
    "*": "effects/burst",
}


def picture(rows, *others):
    """A board of three by three cells. `others` are further sprites: name, cell, size and rotation."""
    size, children = 45, []

    def add(sprite, x, y, width, turn=0):
        place = {"Position": [round((x - 1) * size, 1), round((1 - y) * size, 1)], "Size": [width, width]}
        children.append(
            {"Name": sprite.split("/")[1], "Rect": place, **({"Rotation": turn} if turn else {}),
             "Components": {"Image": {"Sprite": sprite, "KeepsAspect": True}}}
        )

    for y, row in enumerate(rows):
        for x, letter in enumerate(row):
            add("board/cell-" + "ab"[(x + y) % 2], x, y, size)
    for y, row in enumerate(rows):
        for x, letter in enumerate(row):
            if letter != ".":
                add(THINGS.get(letter) or "board/piece-" + LETTERS[letter], x, y, size * 0.92)
    for sprite, (x, y), width, turn in others:
        add(sprite, x, y, width, turn)
    return {"Name": "Picture", "Rect": {"Size": [0, 0]}, "Children": children}


def cherries():
    """A swap to the right clears the middle column. The pieces on its left follow to the right."""
    pictures = [
        picture(["crt", "rby", "pro"], ("tutorials/hand", (0.5, 1.42), 70, 0)),
        picture(["c*t", "b*y", "p*o"], ("tutorials/arrow", (0.95, 0), 44, 180)),
        picture(["gyf", "oby", "ypo"], ("ui/checkmark", (2.32, 0.42), 30, 0)),
    ]
    path = os.path.join(ROOT, "..", "templates", "tutorials", "lessons", "gather-mode.json")
    lines = ",\n".join("  " + json.dumps(each) for each in pictures)
    with open(path, "w") as f:
        f.write('{"Components": {"TutorialContentPack": {"Prefabs": [\n%s\n]}}}\n' % lines)


def write():
    for draw in (combine, crates, cones, jelly, boss, cherries):
        draw()
