"""Zones that cover several connected cells: a sheet of drawings and a rig for each kind. The shape of a cell depends on
its open sides, so that the whole zone has a continuous rim."""
from brush import *
from obstacles import flake
from pieces import CELL, BOX
from rigs import write_rig

SIDES = ("left", "right", "top", "bottom")
CORNERS = {"TR": (128, 0), "BR": (128, 128), "BL": (0, 128), "TL": (0, 0)}
# The shapes of a cell, with the sides where the zone ends.
SHAPES = {
    "full": "",
    "bottom": "B",
    "top": "T",
    "river_h_middle": "TB",
    "left_side": "L",
    "left_corner_top": "LT",
    "left_corner_bottom": "LB",
    "river_h_left": "LTB",
    "right_side": "R",
    "right_corner_top": "RT",
    "right_corner_bottom": "RB",
    "river_h_right": "RTB",
    "river_v_middle": "LR",
    "river_v_top": "LRT",
    "river_v_bottom": "LRB",
    "1x1": "LRTB",
}


def outline(sides, inset, radius):
    """The outline of a cell. It extends beyond the cell on sides where the zone continues."""
    x0, x1 = (inset if "L" in sides else -60), (128 - inset if "R" in sides else 188)
    y0, y1 = (inset if "T" in sides else -60), (128 - inset if "B" in sides else 188)
    return box_path(x0, y0, x1 - x0, y1 - y0, radius)


def bumps(sides, inset, size):
    """Lumps along the rim, aligned with those of neighbouring cells."""
    spots = [(16, size), (48, size * 0.8), (80, size), (112, size * 0.8)]
    for side in sides:
        for along, r in spots:
            if "L" in sides and side in "TB" and along < 30 or "R" in sides and side in "TB" and along > 98:
                continue
            if "T" in sides and side in "LR" and along < 30 or "B" in sides and side in "LR" and along > 98:
                continue
            yield {"L": (inset, along), "R": (128 - inset, along), "T": (along, inset), "B": (along, 128 - inset)}[
                side
            ] + (r,)
    for x, y, both in ((21, 21, "LT"), (107, 21, "RT"), (21, 107, "LB"), (107, 107, "RB")):
        if all(side in sides for side in both):
            yield x, y, size * 1.25


def frost(a, sides):
    body = outline(sides, 6, 26)
    a.add("<g %s>" % a.clip(body))
    a.fill("M-9 -9H137V137H-9Z", "#a9e2fb", 0.42)
    a.fill("M-4 44L44 -4H76L-4 76Z", WHITE, 0.3)
    a.fill("M52 132L132 52V84L84 132Z", WHITE, 0.3)
    a.close()
    for x, y, r in ((64, 64, 19), (30, 98, 9), (98, 32, 10)):
        flake(a, x, y, r, "#eafaff")
    rim = list(bumps(sides, 8, 11))
    a.line(body, "#4d9fd6", 15)
    for x, y, r in rim:
        a.disc(x, y, r + 3.5, "#4d9fd6")
    a.line(body, "#e9f9ff", 9)
    for x, y, r in rim:
        a.disc(x, y, r, a.down("#ffffff", "#cdefff"))


def honey(a, sides):
    body = outline(sides, 5, 24)
    a.fill(body, "#ffbe33")
    a.add("<g %s>" % a.clip(body))
    for x, y in ((32, 36), (96, 36), (64, 92), (0, 92), (128, 92)):
        points = [(x + 30 * math.cos(i * math.pi / 3), y + 30 * math.sin(i * math.pi / 3)) for i in range(6)]
        a.line(round_path(points, 5), "#f59a1c", 6, 0.75)
        a.disc(x - 9, y - 11, 8, "#ffe48a", 4.5, 0.8, -30)
    a.close()
    a.line(body, "#a85a0a", 13)
    a.line(body, "#ffd96b", 6)


# The drawing function of each kind, and the radii and colours of the discs that form its inner corners. An inner corner
# appears where the zone contains both adjacent cells but not the diagonal one.
KINDS = {
    "frost": (frost, ((18, "#4d9fd6"), (12.5, "#e9f9ff"))),
    "honey": (honey, ((11.5, "#a85a0a"), (8, "#ffd96b"), (2, "#a85a0a"))),
}


def rig(kind):
    corners = {"%s/%s_corner_%s" % (kind, kind, c): c for c in CORNERS}
    drawings = {"thing": {s: {"Sprite": "obstacles/%s-%s" % (kind, s)} for s in SHAPES}}
    for slot, c in corners.items():
        drawings[slot] = {"corner": {"Sprite": "obstacles/%s-corner-%s" % (kind, c.lower())}}
    drawings["flash"] = {
        "ring": {"Sprite": "effects/ring", "ScaleX": 0.6, "ScaleY": 0.6},
        "burst": {"Sprite": "effects/burst", "ScaleX": 0.55, "ScaleY": 0.55},
    }
    animations = {"idle": {"Length": 0.2, "Bones": {}, "Slots": {slot: {"Drawing": [[0, ""]]} for slot in corners}}}
    for shape in SHAPES:
        show = {"thing": {"Drawing": [[0, shape]]}}
        animations[shape] = {"Length": 0.1, "Bones": {}, "Slots": show}
        animations["form_" + shape] = {
            "Ease": "smooth",
            "Bones": {
                "thing": {"Scale": [[0, 0.3, 0.3, "out"], [0.2, 1.12, 1.12], [0.32, 0.97, 0.97], [0.4, 1, 1]]},
                "light": {"Scale": [[0, 0.3, 0.3, "out"], [0.4, 1.2, 1.2]]},
            },
            "Slots": {
                "thing": {"Drawing": [[0, shape]], "Color": [[0, "#ffffff60"], [0.2, "#ffffff"]]},
                "flash": {"Drawing": [[0, "ring"], [0.4, ""]], "Color": [[0, "#ffffff"], [0.4, "#ffffff00"]]},
            },
        }
    animations["clear"] = {
        "Ease": "smooth",
        "Bones": {
            "thing": {"Scale": [[0, 1, 1], [0.06, 1.1, 1.1], [0.22, 1.3, 1.3]]},
            "light": {"Scale": [[0, 0.3, 0.3, "out"], [0.25, 1.2, 1.2]]},
        },
        "Slots": {
            "thing": {"Drawing": [[0, "1x1"]], "Color": [[0, "#ffffff"], [0.06, "#ffffff"], [0.22, "#ffffff00"]]},
            "flash": {"Drawing": [[0, "burst"], [0.25, ""]], "Color": [[0, "#ffffff"], [0.25, "#ffffff00"]]},
            **{slot: {"Drawing": [[0, ""]]} for slot in corners},
        },
    }
    if kind == "frost":
        drawings["thing"]["hint"] = {"Sprite": "obstacles/frost-hint"}
        hide = {slot: {"Drawing": [[0, ""]]} for slot in corners}
        # The landing of a thrown element.
        animations["hop-affected"] = {
            "Ease": "smooth",
            "Bones": {
                "thing": {"Scale": [[0, 1, 1], [0.07, 1.16, 0.86], [0.18, 0.94, 1.07], [0.32, 1, 1]]},
                "light": {"Scale": [[0, 0.3, 0.3, "out"], [0.32, 1.2, 1.2]]},
            },
            "Slots": {
                "thing": {"Drawing": [[0, "1x1"]]},
                "flash": {"Drawing": [[0, "ring"], [0.32, ""]], "Color": [[0, "#ffffff"], [0.32, "#ffffff00"]]},
                **hide,
            },
        }
        for name, bones, colours in (
            ("hint", [[0, 1, 1], [0.7, 0.93, 0.93], [1.4, 1, 1]], [[0, "#ffffff"], [0.7, "#ffffffa0"], [1.4, "#ffffff"]]),
            ("hint-form", [[0, 1.5, 1.5, "out"], [0.25, 0.95, 0.95], [0.35, 1, 1]], [[0, "#ffffff00"], [0.25, "#ffffff"]]),
            ("hint-clear", [[0, 1, 1], [0.2, 1.3, 1.3]], [[0, "#ffffff"], [0.2, "#ffffff00"]]),
        ):
            animations[name] = {
                "Ease": "smooth",
                "Bones": {"thing": {"Scale": bones}},
                "Slots": {"thing": {"Drawing": [[0, "hint"]], "Color": colours}, **hide},
            }
    return {
        "Bones": [{"Name": "root"}, {"Name": "thing", "Parent": "root"}, {"Name": "light", "Parent": "root"}],
        "Slots": [{"Name": "thing", "Bone": "thing", "Drawing": "1x1"}]
        + [{"Name": slot, "Bone": "thing", "Drawing": "corner"} for slot in corners]
        + [{"Name": "flash", "Bone": "light"}],
        "Skins": {"default": drawings},
        "Animations": animations,
    }


def write():
    for kind, (draw, rings) in KINDS.items():
        for shape, sides in SHAPES.items():
            a = Art(CELL, BOX)
            draw(a, sides)
            a.save("obstacles/%s-%s" % (kind, shape))
        for name, (x, y) in CORNERS.items():
            a = Art(CELL, BOX)
            for r, paint in rings:
                a.disc(x, y, r, paint)
            a.save("obstacles/%s-corner-%s" % (kind, name.lower()))
        write_rig(kind, rig(kind))
