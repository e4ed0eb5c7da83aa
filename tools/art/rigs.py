"""Generates the rigs of obstacles that have many similar animations, and a few others."""
import json
import math
import os
from brush import *


def lines(value, indent=0):
    """Formats JSON for people: short values stay on one line."""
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


# The jar's movement, the same for all fill levels.
JAR = {
    "wave": {
        "Move": [[0, 0, 0], [0.15, 0, 9], [0.35, 0, 0], [0.5, 0, 0]],
        "Rotate": [[0, 0], [0.12, -4], [0.26, 4], [0.42, 0], [0.5, 0]],
    },
    "hop": {
        "Move": [[0, 0, 0], [0.07, 0, 0, "out"], [0.17, 0, 9, "in"], [0.27, 0, 0], [0.36, 0, 0]],
        "Scale": [[0, 1, 1], [0.07, 1.05, 0.93], [0.16, 0.97, 1.04], [0.28, 1.05, 0.94], [0.36, 1, 1]],
    },
}


def energizer():
    """The rig of a jar that fills by a fourth or an eighth with each hit."""
    full = 0.94

    def height(asked, left):
        # After the first hit, the juice must already be visible above the jar's foot.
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
            for move, thing in JAR.items():
                animations["%s%d_layer%d" % (move, asked, left)] = {
                    "Ease": "smooth",
                    "Bones": {"thing": thing, "juice": {"Scale": [[0, 1, level]]}},
                }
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
    """The rig of the flipping plate. Pieces follow the bone "Target_GamePiece". The game hides them 0.1 s after the
    plate starts to close, and shows them 0.4 s after it starts to open."""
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
    rattle = {
        "Ease": "smooth",
        "Bones": {
            "plate": {
                "Rotate": [[0, 0], [0.08, 4], [0.18, -4], [0.28, 2], [0.36, 0]],
                "Scale": [[0, 1, 1], [0.1, 1.05, 1.05], [0.36, 1, 1]],
            }
        },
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
            "hop": rattle,
            "hop_closed": {**rattle, "Slots": {"plate": {"Drawing": [[0, "closed"]]}}},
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


# Animations that are the same for all layers.
LAYERED = {"hop-small": {"Ease": "smooth",
               "Bones": {"thing": {"Move": [[0, 0, 0],
                                            [0.06, 0, 0, "out"],
                                            [0.15, 0, 7, "in"],
                                            [0.234, 0, 0],
                                            [0.3, 0, 0]],
                                   "Scale": [[0, 1, 1],
                                             [0.06, 1.047, 0.936],
                                             [0.135, 0.968, 1.039],
                                             [0.24, 1.044, 0.946],
                                             [0.3, 1, 1]]}}},
 "hop-affected": {"Ease": "smooth",
                  "Bones": {"thing": {"Rotate": [[0, 0], [0.07, 9], [0.15, -8], [0.23, 5], [0.32, 0]],
                                      "Scale": [[0, 1, 1],
                                                [0.07, 0.92, 1.05],
                                                [0.18, 1.05, 0.95],
                                                [0.32, 1, 1]]}}},
 "wave": {"Ease": "smooth",
          "Bones": {"thing": {"Move": [[0, 0, 0], [0.15, 0, 9], [0.35, 0, 0], [0.5, 0, 0]],
                              "Rotate": [[0, 0], [0.12, -7], [0.26, 7], [0.42, 0], [0.5, 0]]}},
          "Slots": {"flash": {"Drawing": [[0, "twinkle"], [0.49, ""]],
                              "Color": [[0, "#ffffff00"], [0.18, "#ffffff"], [0.45, "#ffffff00"]]}}},
 "select": {"Ease": "smooth",
            "Bones": {"thing": {"Scale": [[0, 1, 1],
                                          [0.08, 1.14, 0.9],
                                          [0.18, 1.06, 1.16],
                                          [0.28, 1.12, 1.1]],
                                "Rotate": [[0, 0], [0.18, -4], [0.28, 0]]}},
            "Slots": {"glow": {"Drawing": [[0, "glow"]], "Color": [[0, "#ffffff00"], [0.2, "#ffffffb0"]]}}},
 "release": {"Ease": "smooth",
             "Bones": {"thing": {"Scale": [[0, 1.12, 1.1],
                                           [0.08, 0.94, 0.95],
                                           [0.18, 1.03, 1.02],
                                           [0.25, 1, 1]]}}},
 "delivery": {"Ease": "smooth",
              "Bones": {"thing": {"Rotate": [[0, -8], [0.2, 8], [0.4, -8]],
                                  "Scale": [[0, 1.1, 1.1], [0.4, 1.1, 1.1]]}}},
 "cascade": {"Ease": "smooth",
             "Bones": {"thing": {"Scale": [[0, 0.96, 1.05], [0.2, 0.95, 1.06], [0.4, 0.96, 1.05]]}}}}

# The landing after a fall.
LANDING = {"Ease": "smooth",
           "Bones": {"thing": {"Scale": [[0, 0.96, 1.05],
                                         [0.06, 1.13, 0.86],
                                         [0.15, 0.96, 1.05],
                                         [0.23, 1.02, 0.98],
                                         [0.3, 1, 1]]}},
           "Events": [[0.02, "land"]]}


def crumbs(start, count=6):
    """Animates thrown crumbs, the bones "bit0" to "bit5". Returns bones and slots."""
    bones, slots = {}, {}
    for i in range(count):
        turn = math.radians(25 + 130 * i / (count - 1) + (9 if i % 2 else -7))
        speed = (150, 215, 180)[i % 3]
        vx, vy, pull = speed * math.cos(turn), speed * math.sin(turn), 620
        at = [t / 100 for t in range(0, 46, 9)]
        bones["bit%d" % i] = {
            # Crumbs start at the rim, not in the middle.
            "Move": [
                [
                    round(start + t, 3),
                    round(16 * math.cos(turn) + vx * t, 1),
                    round(14 * math.sin(turn) + vy * t - pull * t * t / 2, 1),
                ]
                for t in at
            ],
            "Rotate": [[start, 0], [start + 0.45, (-1 if i % 2 else 1) * (260 + 50 * i)]],
            "Scale": [[start, 1, 1], [round(start + 0.28, 3), 0.9, 0.9], [start + 0.45, 0.3, 0.3]],
        }
        slots["bit%d" % i] = {"Drawing": [[0, ""], [start, "bit"], [start + 0.45, ""]]}
    return bones, slots


def layered():
    """The rig of obstacles that lose a layer with each hit: they crack, jump and throw crumbs."""
    skins = {
        "cookie": (5, "crumb"),
        "truffle": (3, "crumb-chocolate"),
        "ice": (3, "ice-shard"),
        "mochi": (3, "jelly-bit"),
        "jelly": (3, "jelly-bit"),
        "crate": (3, "splinter"),
    }
    animations = {}
    for left in range(5):
        drawing = {"thing": {"Drawing": [[0, str(left)]]}}
        animations["idle_layer%d" % left] = {"Length": 0.2, "Bones": {}, "Slots": drawing}
        for name, animation in LAYERED.items():
            animations["%s_layer%d" % (name, left)] = {
                **animation,
                "Slots": {**animation.get("Slots", {}), **drawing},
            }
        animations["cascade_layer%d>idle_layer%d" % (left, left)] = {**LANDING, "Slots": drawing}
        bones, slots = crumbs(0.05)
        animations["clear_layer%d" % left] = {
            "Ease": "smooth",
            "Bones": {
                "thing": {
                    "Scale": [[0, 1, 1], [0.07, 1.2, 1.2], [0.22, 0, 0]],
                    "Move": [[0, 0, 0], [0.07, 0, -5], [0.22, 0, 26]],
                },
                "light": {"Scale": [[0, 0.3, 0.3, "out"], [0.3, 1.15, 1.15]]},
                **bones,
            },
            "Slots": {
                "flash": {
                    "Drawing": [[0, ""], [0.05, "ring"], [0.3, ""]],
                    "Color": [[0, "#ffffff"], [0.1, "#ffffff"], [0.3, "#ffffff00"]],
                },
                **drawing,
                **slots,
            },
        }
        if left == 0:
            continue
        bones, slots = crumbs(0.06)
        animations["idle_layer%d>idle_layer%d" % (left, left - 1)] = {
            "Ease": "smooth",
            "Bones": {
                "thing": {
                    "Scale": [[0, 1, 1], [0.06, 1.16, 0.8], [0.14, 0.92, 1.14], [0.24, 1.05, 0.95], [0.34, 1, 1]],
                    "Rotate": [[0, 0], [0.06, 0], [0.11, 8], [0.17, -7], [0.24, 4], [0.34, 0]],
                },
                "light": {"Scale": [[0, 0.3, 0.3], [0.05, 0.3, 0.3, "out"], [0.3, 1, 1]]},
                **bones,
            },
            "Slots": {
                "flash": {
                    "Drawing": [[0, ""], [0.05, "burst"], [0.3, ""]],
                    "Color": [[0, "#ffffff"], [0.1, "#ffffffe0"], [0.3, "#ffffff00"]],
                },
                "thing": {"Drawing": [[0, str(left)], [0.07, str(left - 1)]]},
                **slots,
            },
        }
    bits = ["bit%d" % i for i in range(6)]
    return {
        "Bones": [
            {"Name": "root"},
            {"Name": "thing", "Parent": "root", "Y": -26},
            {"Name": "light", "Parent": "root"},
            *({"Name": bit, "Parent": "root"} for bit in bits),
        ],
        "Slots": [
            {"Name": "glow", "Bone": "light"},
            {"Name": "thing", "Bone": "thing", "Drawing": "0"},
            {"Name": "flash", "Bone": "light"},
            *({"Name": bit, "Bone": bit} for bit in bits),
        ],
        "Skins": {
            "default": {
                "glow": {"glow": {"Sprite": "board/hint-glow"}},
                "flash": {
                    "ring": {"Sprite": "effects/ring", "ScaleX": 0.6, "ScaleY": 0.6},
                    "burst": {"Sprite": "effects/burst", "ScaleX": 0.55, "ScaleY": 0.55},
                    "twinkle": {"Sprite": "effects/twinkle", "X": 12, "Y": 13},
                },
            },
            **{
                skin: {
                    "thing": {
                        str(i): {"Sprite": "obstacles/%s-%d" % (skin, i), "Y": 26} for i in range(count)
                    },
                    **{bit: {"bit": {"Sprite": "effects/" + sprite}} for bit in bits},
                }
                for skin, (count, sprite) in skins.items()
            },
        },
        "Animations": animations,
    }


def combo_candy():
    """The candy of a powerup combination: appears, swells, and disappears within half a second."""
    skins = {"pell": "rainbow-changer", "color-clear": "color-clear", **{colour: "color-changer-" + colour for colour in PIECES}}
    return {
        "Bones": [{"Name": "root"}, {"Name": "candy", "Parent": "root"}],
        "Slots": [{"Name": "candy", "Bone": "candy", "Drawing": "candy"}],
        "Skins": {
            skin: {"candy": {"candy": {"Sprite": "powerups/" + sprite}}} for skin, sprite in skins.items()
        },
        "Animations": {
            "gather": {
                "Length": 1,
                "Bones": {
                    "candy": {
                        "Scale": [
                            [0, 0, 0],
                            [0.08, 0, 0, "out"],
                            [0.34, 2.6, 2.6, "smooth"],
                            [0.4, 2.2, 2.2, "in"],
                            [0.47, 3.2, 3.2],
                        ],
                        "Rotate": [[0, 0], [0.4, -380, "out"], [0.47, -395]],
                    }
                },
                "Slots": {
                    "candy": {"Color": [[0, "#ffffff"], [0.42, "#ffffff"], [0.47, "#ffffff00"]]}
                },
            }
        },
    }


def write():
    write_rig("layered", layered())
    write_rig("combo-candy", combo_candy())
    write_rig("energizer", energizer())
    write_rig("flipper", flipper())
