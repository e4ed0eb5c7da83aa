"""The curtain of leaves that covers the screen between scenes: the drawings, and the rig that moves them."""
import json
import math
from brush import *

GREENS = {"deep": "#1f8a5a", "broad": "#3fb552", "young": "#7fd45a"}
# The leaves are distributed over an area of this size. The view scales them up for larger screens.
WIDTH, HEIGHT = 780, 1000
LENGTH, BREADTH = 470, 230


def leaf(name, colour, cuts):
    """A leaf that points to the right."""
    a = Art((LENGTH, BREADTH))
    y = BREADTH / 2
    top = [(6, y), (70, y - 62), (170, y - 100), (300, y - 92), (404, y - 48), (LENGTH - 6, y)]
    blade = smooth_path(top + [(x, 2 * y - v) for x, v in reversed(top[1:-1])])

    def veins():
        for i in range(11):
            x = 34 + i * 37
            for s in (-1, 1):
                end = (x + 62, y + s * 104)
                a.line("M%s %sQ%s %s %s %s" % (x, num(y), x + 44, num(y + s * 40), end[0], num(end[1])), light(colour, 0.3), 4, 0.5)
                a.line("M%s %sQ%s %s %s %s" % (x + 3, num(y + 5), x + 48, num(y + s * 42 + 5), end[0] + 4, num(end[1] + 5)), dark(colour, 0.3), 3, 0.3)
        if cuts:
            for i in range(5):
                x = 120 + i * 62
                for s in (-1, 1):
                    a.disc(x, y + s * 40, 17, dark(colour, 0.42), 6.5, turn=s * 42)

    a.solid(blade, colour, edge=6, rim=13, inside=veins, shade=0.3)
    a.line("M4 %sQ%s %s %s %s" % (num(y), LENGTH / 2, num(y - 5), LENGTH - 26, num(y)), dark(colour, 0.35), 11)
    a.line("M4 %sQ%s %s %s %s" % (num(y - 1), LENGTH / 2, num(y - 7), LENGTH - 30, num(y - 1)), light(colour, 0.5), 5)
    a.save("effects/leaf-" + name)


def hibiscus():
    a = Art((120, 120), (128, 128))
    for i in range(5):
        a.open(i * 72, (64, 64))
        a.solid("M0 0C-34 -14 -34 -54 -12 -58C-6 -59 -2 -54 0 -54S8 -60 14 -57C34 -50 32 -14 0 0Z", "#ff5f8f", edge=4, rim=6)
        a.line("M0 -12V-40", "#ffc2d6", 3, 0.8)
        a.close()
    a.disc(64, 64, 12, a.glow("#a8325f", ("#d2386f", 0.7), "#ff5f8f"))
    a.line("M64 64L80 40", "#ffe98a", 6)
    for x, y in ((82, 34), (88, 40), (78, 30)):
        a.disc(x, y, 4.5, "#ffd21f")
    a.save("effects/hibiscus")


def rig():
    """Three rows of leaves on each side, and three flowers. They enter with slightly different delays."""
    bones, slots, parts = [{"Name": "root"}], [], []
    skin = {}

    def add(name, sprite, joint, x, y, turn, away, delay, scale=1):
        bones.append({"Name": name, "Parent": "root", "X": x, "Y": y, "Rotation": turn, "ScaleX": scale, "ScaleY": scale})
        slots.append({"Name": name, "Bone": name, "Drawing": "0"})
        skin[name] = {"0": {"Sprite": sprite, **({"Joint": joint} if joint else {})}}
        parts.append((name, away, delay))

    for row, (kind, count, reach, scale) in enumerate((("deep", 9, -110, 1.3), ("broad", 7, -40, 1.05), ("young", 4, -70, 0.86))):
        for i in range(count):
            share = i / (count - 1) - 0.5
            for side in (-1, 1):
                y = share * (HEIGHT + 40) + side * 26
                turn = (0 if side < 0 else 180) - side * share * 34 + (7 if (i + row) % 2 else -7)
                add(
                    "%s%d%s" % (kind, i + 1, "l" if side < 0 else "r"),
                    "effects/leaf-" + kind,
                    [4, BREADTH / 2],
                    side * (WIDTH / 2 + 14 - reach * 0.5),
                    round(y),
                    round(turn, 1),
                    (side * 640, round(share * 160)),
                    0.03 * row + 0.1 * abs(share) + (0.02 if i % 2 else 0),
                    scale,
                )
    for i, (x, y, s) in enumerate(((-150, 250, 1), (190, -40, 0.8), (-90, -330, 0.9))):
        add("flower%d" % (i + 1), "effects/hibiscus", None, x, y, i * 25, None, 0.34 + 0.05 * i, s)

    def animation(closes):
        moves = {}
        for name, away, delay in parts:
            if away is None:
                at = round(delay, 3)
                moves[name] = {
                    "Scale": [[0, 0, 0], [at, 0, 0, "out"], [round(at + 0.14, 3), 1.2, 1.2], [round(at + 0.24, 3), 1, 1]]
                    if closes
                    else [[0, 1, 1], [0.1, 0, 0]]
                }
                continue
            # Opening is faster than closing, since the player can't touch the scene until the leaves are gone.
            start = round(delay if closes else (0.16 - delay) * 0.1, 3)
            end = round(start + (0.4 if closes else 0.2), 3)
            turn = 24 if away[0] < 0 else -24
            if closes:
                moves[name] = {
                    "Move": [[0, *away], [start, *away, "out"], [end, 0, 0]],
                    "Rotate": [[0, turn], [start, turn, "out"], [end, -turn * 0.12, "smooth"], [round(end + 0.14, 3), 0]],
                }
            else:
                moves[name] = {"Move": [[0, 0, 0], [start, 0, 0, "in"], [end, *away]], "Rotate": [[0, 0], [start, 0, "in"], [end, turn]]}
        return {"Bones": moves}

    idle = {
        name: {"Rotate": [[0, 0], [0.8, 1.6 if i % 2 else -1.6], [2.4, -1.6 if i % 2 else 1.6], [3.2, 0]]}
        for i, (name, _, _) in enumerate(parts)
    }
    whole = {
        "Bones": bones,
        "Slots": slots,
        "Skins": {"default": skin},
        "Animations": {
            "leaf_transition_idle": {"Ease": "smooth", "Bones": idle},
            "leaf_transition_in": animation(True),
            "leaf_transition_out": animation(False),
        },
    }
    lines = lambda items: "[\n    " + ",\n    ".join(json.dumps(i) for i in items) + "\n  ]"
    table = lambda items, pad: "{\n" + ",\n".join("%s%s: %s" % (pad, json.dumps(k), json.dumps(v)) for k, v in items.items()) + "\n" + pad[2:] + "}"
    text = '{\n  "Bones": %s,\n  "Slots": %s,\n  "Skins": {"default": %s},\n  "Animations": {\n' % (
        lines(bones),
        lines(slots),
        table(skin, "    "),
    )
    text += ",\n".join(
        '    "%s": {%s"Bones": %s}' % (k, '"Ease": "%s", ' % v["Ease"] if "Ease" in v else "", table(v["Bones"], "      "))
        for k, v in whole["Animations"].items()
    )
    text += "\n  }\n}\n"
    assert json.loads(text) == whole
    with open(os.path.join(ROOT, "..", "rigs", "leaves.json"), "w") as f:
        f.write(text)


def write():
    for name, colour in GREENS.items():
        leaf(name, colour, name == "broad")
    hibiscus()
    rig()
