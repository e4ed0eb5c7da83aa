"""The rigs under data/rigs whose animations come in rows: one for each amount that a thing is filled."""
import json
import os
from brush import *


def lines(value, indent=0):
    """JSON that a person can read: what fits stands on one line."""
    line = json.dumps(value)
    if len(line) + indent < 110 or not isinstance(value, (dict, list)):
        return line
    is_map = isinstance(value, dict)
    items = (
        [json.dumps(k) + ": " + lines(v, indent + 2) for k, v in value.items()]
        if is_map
        else [lines(v, indent + 2) for v in value]
    )
    margin = "\n" + " " * indent
    return "{["[not is_map] + margin + "  " + ("," + margin + "  ").join(items) + margin + "}]"[not is_map]


def write_rig(name, content):
    with open(os.path.join(ROOT, "..", "rigs", name + ".json"), "w") as f:
        f.write(lines(content) + "\n")


FLASH = {
    "ring": {"Sprite": "effects/ring", "ScaleX": 1, "ScaleY": 1},
    "burst": {"Sprite": "effects/burst", "ScaleX": 1.1, "ScaleY": 1.1},
}


def energizer():
    """A jar that fills by a fourth or an eighth with each hit."""
    full = 0.94

    def height(asked, left):
        # The first of it already stands over the foot of the jar.
        return 0.02 if left == asked else 0.08 + (full - 0.08) * (asked - left) / asked

    animations = {
        "activate": {
            "Ease": "smooth",
            "Bones": {
                "thing": {
                    "Scale": [[0, 1, 1], [0.12, 1.12, 0.84], [0.26, 0.9, 1.16], [0.4, 1.06, 0.95], [0.55, 1, 1]],
                    "Rotate": [[0, 0], [0.05, -4], [0.1, 4], [0.15, -3], [0.2, 0]],
                },
                "piece": {"Scale": [[0, 1, 1], [0.12, 0.8, 0.8], [0.3, 1.5, 1.5], [0.55, 1, 1]]},
                "juice": {"Scale": [[0, 1, full], [0.2, 1, full], [0.5, 1, 0.02]]},
                "light": {"Scale": [[0, 0.3, 0.3], [0.18, 0.5, 0.5, "out"], [0.55, 1.5, 1.5]]},
            },
            "Slots": {
                "flash": {
                    "Drawing": [[0, ""], [0.18, "burst"], [0.55, ""]],
                    "Color": [[0, "#ffffff"], [0.3, "#ffffff"], [0.55, "#ffffff00"]],
                }
            },
        }
    }
    for asked in (4, 8):
        for left in range(asked + 1):
            name = "idle%d_layer%d" % (asked, left)
            level = height(asked, left)
            animations[name] = {"Length": 0.2, "Bones": {"juice": {"Scale": [[0, 1, level]]}}}
            if left == 0:
                animations[name] = {
                    "Ease": "smooth",
                    "Bones": {
                        "juice": {"Scale": [[0, 1, level]]},
                        "thing": {"Rotate": [[0, 0], [0.06, 2.5], [0.18, -2.5], [0.24, 0], [0.8, 0]]},
                        "piece": {"Scale": [[0, 1, 1], [0.4, 1.1, 1.1], [0.8, 1, 1]]},
                    },
                }
                continue
            after = height(asked, left - 1)
            animations["%s>idle%d_layer%d" % (name, asked, left - 1)] = {
                "Ease": "smooth",
                "Bones": {
                    "juice": {
                        "Scale": [[0, 1, level], [0.14, 1, after + 0.06], [0.26, 1, after - 0.03], [0.38, 1, after]]
                    },
                    "thing": {"Scale": [[0, 1, 1], [0.07, 1.07, 0.92], [0.18, 0.96, 1.05], [0.28, 1.02, 0.98], [0.38, 1, 1]]},
                    "piece": {"Scale": [[0, 1, 1], [0.1, 1.25, 1.25], [0.3, 1, 1]]},
                    "light": {"Scale": [[0, 0.3, 0.3, "out"], [0.35, 1.1, 1.1]]},
                },
                "Slots": {
                    "flash": {"Drawing": [[0, "ring"], [0.35, ""]], "Color": [[0, "#ffffffd0"], [0.35, "#ffffff00"]]}
                },
            }
    return {
        "Bones": [
            {"Name": "root"},
            {"Name": "thing", "Parent": "root", "Y": -52},
            {"Name": "juice", "Parent": "thing", "Y": 7},
            {"Name": "piece", "Parent": "thing", "Y": 46},
            {"Name": "light", "Parent": "root"},
        ],
        "Slots": [
            {"Name": "back", "Bone": "thing", "Drawing": "back"},
            {"Name": "juice", "Bone": "juice", "Drawing": "juice"},
            {"Name": "jar", "Bone": "thing", "Drawing": "jar"},
            {"Name": "piece", "Bone": "piece", "Drawing": "piece"},
            {"Name": "flash", "Bone": "light"},
        ],
        "Skins": {
            "default": {"back": {"back": {"Sprite": "obstacles/energizer-back", "Y": 52}}, "flash": FLASH},
            **{
                colour: {
                    "juice": {"juice": {"Sprite": "obstacles/energizer-juice-" + colour, "Y": 37}},
                    "jar": {"jar": {"Sprite": "obstacles/energizer-" + colour, "Y": 52}},
                    "piece": {"piece": {"Sprite": "board/piece-" + colour, "ScaleX": 1.15, "ScaleY": 1.15}},
                }
                for colour in PIECES
            },
        },
        "Animations": animations,
    }


def flipper():
    """A plate that turns over. Pieces ride on the bone in its middle: they are gone 0.1 s after it starts to close,
    and are there 0.4 s after it starts to open."""
    bones = ("plate", "Target_GamePiece")
    close = {
        "Scale": [[0, 1, 1], [0.1, 0.04, 1.12], [0.22, 1.1, 1.04], [0.32, 0.96, 0.98], [0.4, 1, 1]],
        "Rotate": [[0, 0], [0.1, -4], [0.22, 3], [0.4, 0]],
    }
    rise = [[0, 1, 1], [0.14, 0.92, 0.92], [0.3, 1.08, 1.08]]
    open_ = {
        "Scale": rise + [[0.4, 0.04, 1.12], [0.52, 1.1, 1.04], [0.62, 0.97, 0.98], [0.7, 1, 1]],
        "Rotate": [[0, 0], [0.08, 3], [0.16, -3], [0.24, 3], [0.3, 0], [0.7, 0]],
    }
    return {
        "Bones": [{"Name": "root"}, {"Name": "plate", "Parent": "root"}, {"Name": "Target_GamePiece", "Parent": "root"}],
        "Slots": [{"Name": "plate", "Bone": "plate", "Drawing": "open"}],
        "Skins": {
            "default": {
                "plate": {
                    "open": {"Sprite": "obstacles/flipper-open"},
                    "closed": {"Sprite": "obstacles/flipper-closed"},
                }
            }
        },
        "Animations": {
            "idle": {"Length": 0.2, "Bones": {}},
            "idle_closed": {"Length": 0.2, "Bones": {}, "Slots": {"plate": {"Drawing": [[0, "closed"]]}}},
            "close": {
                "Ease": "smooth",
                "Bones": {bone: close for bone in bones},
                "Slots": {"plate": {"Drawing": [[0, "open"], [0.1, "closed"]]}},
            },
            "open": {
                "Ease": "smooth",
                "Bones": {bone: open_ for bone in bones},
                "Slots": {"plate": {"Drawing": [[0, "closed"], [0.4, "open"]]}},
            },
        },
    }


def write():
    write_rig("energizer", energizer())
    write_rig("flipper", flipper())
