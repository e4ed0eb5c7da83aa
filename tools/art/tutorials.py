"""The pointing hand and the arrow of tutorials."""
from brush import *
from rigs import write_rig

GLOVE, SLEEVE = "#fff1e0", "#ff5f8f"
# The back of a hand whose forefinger points up.
HAND = (
    "M42 104V35C42 22 50 14 62 14S82 22 82 35V86C84 78 90 74 97 75C106 76 111 83 111 91C115 85 121 83 128 85"
    "C136 88 140 94 140 102C144 98 149 97 154 99C161 102 165 108 165 117V140C165 162 154 176 140 186H76"
    "C68 170 52 158 40 146L16 120C9 111 10 101 19 96C27 91 34 94 39 99Z"
)
# The fingertip, in pixels of the finished drawing.
TIP = [26, 31]
CREASES = "M82 88V114M111 96V120M140 107V126"
CUFF = round_path([(66, 180), (150, 180), (157, 212), (59, 212)], 10)


def hold(a):
    a.open(-20, about=(88, 110), scale=0.82)


def hand():
    a = Art((102, 128), (176, 220))
    hold(a)
    a.solid(CUFF, SLEEVE, edge=6, rim=8)
    a.solid(HAND, GLOVE, edge=6, rim=11, paint=a.down("#ffffff", (GLOVE, 0.55), "#f6cfae"), outline="#8a3f52")
    a.line(CREASES, "#8a3f52", 5, 0.75)
    a.line("M55 36V80", WHITE, 8, 0.95)
    a.close()
    a.save("tutorials/hand")


def hand_shadow():
    """The soft shadow of the floating hand."""
    a = Art((102, 128), (176, 220))
    hold(a)
    for width, alpha in ((22, 0.07), (15, 0.08), (8, 0.1), (1, 0.14)):
        a.line(HAND, "#3a0f3f", width, alpha)
        a.fill(HAND, "#3a0f3f", alpha)
    a.close()
    a.save("tutorials/hand-shadow")


def trail():
    """The trail of a finger that moves to the right."""
    a = Art((128, 34), (256, 68))
    for half, colour, alpha in ((31, "#ffb300", 0.3), (26, "#ffc93a", 0.45), (20, "#ffe680", 0.7), (12, WHITE, 0.95)):
        x = 222
        d = "M%s 34C90 34 150 %s %s %sA%s %s 0 0 1 %s %sC150 %s 90 34 %s 34Z" % tuple(
            num(v) for v in (half, 34 - half * 0.8, x, 34 - half, half, half, x, 34 + half, 34 + half * 0.8, half)
        )
        a.fill(d, a.down((colour, 0, 0), (colour, 0.5, alpha * 0.5), (colour, 1, alpha), x=1, y=0))
    a.save("tutorials/trail")


def arrow():
    """An arrow to the left."""
    a = Art((84, 72), (168, 144))
    d = round_path([(12, 72), (76, 14), (76, 46), (154, 46), (154, 98), (76, 98), (76, 130)], 13)
    a.open(0, (3, 7), alpha=0.35)
    a.fill(d, "#3a0f3f")
    a.close()
    a.solid(d, "#ffc21f", edge=7, rim=11)
    a.shine(66, 50, 13, 6, -40)
    a.save("tutorials/arrow")


def rig():
    """The rig of the hand, with the fingertip at the root. The hand presses and drags by one cell, followed by a trail."""
    cell, up = 58, 17
    clear, full = "#ffffff00", "#ffffff"

    def hovering(*keys):
        """Converts keys (time, height above the board) to the hand's movement and that of its shadow."""
        lift = {
            "Move": [[t, h * up * 0.55, -h * up * 0.8, *way] for t, h, *way in keys],
            "Scale": [[t, 1 + h * 0.12, 1 + h * 0.12, *way] for t, h, *way in keys],
        }
        shadow = {"Move": [[t, h * up * 1.1, -h * up * 1.7, *way] for t, h, *way in keys]}
        return lift, shadow

    press = [[0, 1, 1], [0.34, 1, 1, "out"], [0.42, 1.07, 0.9, "smooth"], [0.56, 0.98, 1.02], [0.66, 1, 1]]
    lift, shadow = hovering((0, 0.9), (0.14, 1, "in"), (0.36, 0), (0.56, 0, "out"), (0.86, 0.9), (1.3, 0.9))
    ring = {"Scale": [[0, 0.12, 0.12], [0.37, 0.12, 0.12, "out"], [0.85, 0.74, 0.74]]}
    ring_light = {
        "Drawing": [[0, ""], [0.37, "ring"], [0.86, ""]],
        "Color": [[0.37, full], [0.5, full], [0.85, clear]],
    }
    animations = {
        "hand_point": {
            "Ease": "smooth",
            "Length": 1.3,
            "Bones": {"lift": lift, "shadow": shadow, "hand": {"Scale": press}, "ring": ring},
            "Slots": {"ring": ring_light},
        }
    }
    # Seconds at which the hand starts to drag, ends the drag, and has disappeared.
    start, end, away = 0.56, 1.12, 1.5
    lift, shadow = hovering((0, 1.3), (0.12, 1.3, "in"), (0.36, 0), (end + 0.1, 0, "out"), (away, 1.3))
    for name, angle, x, y in (("R", 0, 1, 0), ("U", 90, 0, 1), ("L", 180, -1, 0), ("D", 270, 0, -1)):
        def way(*shares):
            return [[t, x * cell * share, y * cell * share, *more] for t, share, *more in shares]

        lean = 9 if x > 0 or y > 0 else -9
        animations["hand_swipe_" + name] = {
            "Ease": "smooth",
            "Length": 1.75,
            "Bones": {
                "path": {"Move": way((0, 0), (start, 0), (end - 0.12, 1.07), (end, 1), (away, 1), (away + 0.01, 0))},
                "lift": lift,
                "shadow": shadow,
                "hand": {
                    "Scale": press,
                    "Rotate": [[0, 0], [start - 0.06, 0], [start + 0.14, lean], [end - 0.1, -lean * 0.6], [end + 0.1, 0]],
                },
                "ring": ring,
                "trail": {
                    "Rotate": [[0, angle]],
                    "Scale": [[0, 0.05, 0.8], [start, 0.05, 0.8], [end - 0.14, 0.72, 1.2, "in"], [end + 0.26, 0.05, 0.8]],
                },
            },
            "Slots": {
                "ring": ring_light,
                "trail": {
                    "Drawing": [[0, ""], [start, "trail"], [end + 0.28, ""]],
                    "Color": [[start, clear], [start + 0.1, full], [end + 0.08, full], [end + 0.26, clear]],
                },
                "hand": {"Color": [[0, clear], [0.14, full], [end + 0.16, full], [away, clear], [1.75, clear]]},
                "shadow": {"Color": [[0, clear], [0.14, full], [end + 0.16, full], [away, clear], [1.75, clear]]},
            },
        }
    return {
        "Bones": [
            {"Name": "root"},
            {"Name": "path", "Parent": "root"},
            {"Name": "ring", "Parent": "root"},
            {"Name": "trail", "Parent": "path"},
            {"Name": "shadow", "Parent": "path"},
            {"Name": "lift", "Parent": "path"},
            {"Name": "hand", "Parent": "lift"},
        ],
        "Slots": [
            {"Name": "ring", "Bone": "ring"},
            {"Name": "trail", "Bone": "trail"},
            {"Name": "shadow", "Bone": "shadow", "Drawing": "shadow"},
            {"Name": "hand", "Bone": "hand", "Drawing": "hand"},
        ],
        "Skins": {
            "default": {
                "ring": {"ring": {"Sprite": "effects/ring"}},
                "trail": {"trail": {"Sprite": "tutorials/trail", "Joint": [112, 17]}},
                "shadow": {"shadow": {"Sprite": "tutorials/hand-shadow", "Joint": TIP}},
                "hand": {"hand": {"Sprite": "tutorials/hand", "Joint": TIP}},
            }
        },
        "Animations": animations,
    }


def write():
    hand()
    hand_shadow()
    trail()
    arrow()
    write_rig("pointer", rig())
