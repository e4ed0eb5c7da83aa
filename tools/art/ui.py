"""Frames, buttons, bars and icons of all windows."""
import math
from brush import *


BUTTONS = {"green": "#57c930", "orange": "#ff9420", "blue": "#2ea5f0", "red": "#f2455c"}


def panel(a, x, y, w, h, r=26, edge="#c8497c", piping="#ff9dbd", paper=None):
    """A cream card with a piped candy edge."""
    a.fill(box_path(x, y, w, h, r), edge)
    a.fill(box_path(x + 2.5, y + 2.5, w - 5, h - 5, r - 2.5), a.down(light(piping, 0.35), piping))
    a.fill(box_path(x + 4, y + 4, w - 8, (h - 8) * 0.5, r - 4), WHITE, 0.22)
    a.fill(box_path(x + 9, y + 9, w - 18, h - 18, r - 8), dark(piping, 0.25))
    a.fill(box_path(x + 10.5, y + 10.5, w - 21, h - 21, r - 9), paper or a.down("#fffdf5", "#ffefcf"))


def button(a, w, h, colour, pressed, r=20, round_=False):
    """A button, raised above its base, or pressed down to it."""
    foot, top = 6, 5 if pressed else 0
    r = min(r, (h - foot) / 2)
    a.fill(box_path(1, 3 + top * 0.6, w - 2, h - 3 - top * 0.6, r), dark(colour, 0.55))
    a.fill(box_path(3, 5 + top * 0.6, w - 6, h - 7 - top * 0.6, r - 2), dark(colour, 0.3))
    y, face = 2.5 + top, h - foot - 5
    base = dark(colour, 0.1) if pressed else colour
    a.fill(box_path(1, top, w - 2, h - foot, r), dark(colour, 0.55))
    a.fill(box_path(3, y, w - 6, face, r - 2), a.down(light(base, 0.5), (base, 0.42), dark(base, 0.12)))
    a.line(
        box_path(4.4, y + 1.4, w - 8.8, face - 2.8, r - 3.4),
        a.down((WHITE, 0, 0.85), (WHITE, 0.45, 0.1), (WHITE, 1, 0.25)),
        2,
    )
    a.fill(
        box_path(8, y + 3.5, w - 16, face * 0.36, min(r - 7, face * 0.18)),
        a.down((WHITE, 0, 0.5), (WHITE, 1, 0.12)),
    )


def heart(cx, cy, s):
    p = lambda x, y: "%s %s" % (num(cx + x * s), num(cy + y * s))
    return "M%sC%s %s %sC%s %s %sC%s %s %sC%s %s %sZ" % (
        p(0, 0.92),
        p(-0.5, 0.62),
        p(-1, 0.2),
        p(-1, -0.28),
        p(-1, -0.98),
        p(-0.25, -1.05),
        p(0, -0.5),
        p(0.25, -1.05),
        p(1, -0.98),
        p(1, -0.28),
        p(1, 0.2),
        p(0.5, 0.62),
        p(0, 0.92),
    )


# Icons, centred at 0, 0 in a box of 40.
def cross(a):
    a.line("M-10 -10L10 10M10 -10L-10 10", WHITE, 8)


def bars(a):
    a.line("M-7 -10V10M7 -10V10", WHITE, 8)


def play(a):
    a.fill(round_path([(-9, -14), (15, 0), (-9, 14)], 4), WHITE)


def check(a):
    a.line("M-12 1L-3 10L12 -9", WHITE, 8)


def plus(a):
    a.line("M-11 0H11M0 -11V11", WHITE, 8)


def left(a):
    a.line("M5 -12L-7 0L5 12", WHITE, 8)


def right(a):
    a.line("M-5 -12L7 0L-5 12", WHITE, 8)


def up(a):
    a.line("M-12 5L0 -7L12 5", WHITE, 8)


def down(a):
    a.line("M-12 -5L0 7L12 -5", WHITE, 8)


def again(a):
    a.line("M11 -6A13 13 0 1 0 13 4", WHITE, 6.5)
    a.fill(round_path([(17, -15), (17, 1), (2, -3)], 2), WHITE)


def gear(a):
    pts = []
    for i in range(8):
        t = i * 45
        for o, r in ((-14, 11), (-9, 16.5), (9, 16.5), (14, 11)):
            pts.append((r * math.cos(math.radians(t + o)), r * math.sin(math.radians(t + o))))
    a.fill(round_path(pts, 2) + ellipse_path(0, 0, 5.5), WHITE, rule="e")


def speaker(a):
    a.fill(round_path([(-16, -6), (-9, -6), (0, -14), (0, 14), (-9, 6), (-16, 6)], 3), WHITE)


def sound(a):
    speaker(a)
    a.line("M6 -6A9 9 0 0 1 6 6M11 -11A16 16 0 0 1 11 11", WHITE, 4.5)


def note(a):
    a.disc(-8, 11, 6, WHITE, 5, turn=-20)
    a.disc(9, 7, 6, WHITE, 5, turn=-20)
    a.line("M-4 10V-11L13 -14V6", WHITE, 4)
    a.line("M-4 -9L13 -12", WHITE, 7)


def question(a):
    a.line("M-8 -7C-8 -18 9 -17 9 -7C9 0 0 -1 0 5", WHITE, 7)
    a.disc(0, 14, 4.2, WHITE)


def people(a):
    a.disc(8, -6, 6, WHITE, alpha=0.75)
    a.fill("M-2 13C-2 1 19 1 19 13Z", WHITE, 0.75)
    a.disc(-6, -6, 7.5, WHITE)
    a.fill("M-19 15C-19 -1 7 -1 7 15Z", WHITE)


def share(a):
    """The share icon: an arrow up out of a tray."""
    a.line("M-8 -2H-12V15H12V-2H8", WHITE, 4.5)
    a.line("M0 7V-12M-7 -6L0 -13L7 -6", WHITE, 4.5)


def letter(a):
    a.fill(box_path(-16, -11, 32, 23, 4), WHITE)
    a.line("M-12 -6L0 4L12 -6", "#7aa6c9", 3.5)


def film(a):
    a.fill(box_path(-16, -12, 32, 24, 4) + round_path([(-5, -7), (8, 0), (-5, 7)], 1.5), WHITE, rule="e")
    a.line("M-11 -16H11M-11 16H11", WHITE, 4, more='stroke-dasharray="0.1 7.3"')


ICONS = {
    "film": film,
    "close": cross,
    "check": check,
    "plus": plus,
    "arrow-right": right,
    "settings": gear,
    "sound-on": sound,
    "music-on": note,
    "friends": people,
    "share": share,
}


def icon(a, draw, cx, cy, scale=1):
    """Draws the shape as its shadow, then in white."""
    start = len(a.body)
    a.open(0, (cx, cy + 2), scale)
    draw(a)
    a.close()
    a.body[start:] = [
        t.replace(WHITE, "#3a0f3f")
        .replace('fill="#3a0f3f"', 'fill="#3a0f3f" opacity="0.4"')
        .replace('stroke="#3a0f3f"', 'stroke="#3a0f3f" opacity="0.4"')
        for t in a.body[start:]
    ]
    a.open(0, (cx, cy), scale)
    draw(a)
    a.close()


def star(a, cx, cy, r, full=True):
    if full:
        d = star_path(cx, cy, r, r * 0.56, radius=r * 0.26)
        a.solid(
            d,
            YLW,
            edge=r * 0.1,
            rim=r * 0.12,
            paint=a.down("#fff6a8", ("#ffd21f", 0.5), "#ff9f0a"),
            outline="#b8570a",
            shade=0.3,
        )
        a.shine(cx - r * 0.2, cy - r * 0.5, r * 0.08, r * 0.2, 22)
    else:
        d = star_path(cx, cy, r, r * 0.56, radius=r * 0.26)
        a.fill(d, a.down("#8c6a86", "#b193a8"))
        a.add("<g %s>" % a.clip(d))
        a.open(0, (r * 0.05, r * 0.1))
        a.line(d, "#5b3a5c", r * 0.16, 0.55)
        a.close()
        a.close()
        a.line(d, "#6b4569", r * 0.08)


def coin(a, cx, cy, r):
    a.solid(
        ellipse_path(cx, cy, r),
        "#ffc21f",
        edge=r * 0.1,
        rim=r * 0.12,
        outline="#a85a0a",
        paint=a.down("#fff09a", "#ffb51a"),
    )
    a.line(ellipse_path(cx, cy, r * 0.72), "#d98510", r * 0.08)
    a.open(0, (cx, cy), r / 44)
    a.solid("M-13 2H13L2 27C1 29 -1 29 -2 27Z", "#e08b1a", edge=0, rim=0)
    a.solid(
        "M-17 3C-18 -8 -12 -20 0 -20C12 -20 18 -8 17 3C12 8 8 2 4 6C0 9 -4 3 -8 6C-12 8 -15 6 -17 3Z",
        "#fff4c0",
        edge=3,
        rim=3,
        outline="#c9770c",
    )
    a.close()
    a.shine(cx - r * 0.45, cy - r * 0.52, r * 0.24, r * 0.1, -42)


def gift_body(a, colour, ribbon):
    """An open box, 128 by 128 units."""
    a.shadow(64, 118, 52, 8)
    a.solid(box_path(18, 54, 92, 60, 9), colour)
    a.solid(box_path(54, 54, 20, 60, 2), ribbon, edge=3, rim=4)


def gift_lid(a, colour, ribbon):
    a.solid(box_path(11, 37, 106, 25, 8), light(colour, 0.12))
    a.solid(box_path(52, 37, 24, 25, 2), ribbon, edge=3, rim=4)
    for s in (1, -1):
        a.open(0, (64, 36), (s, 1))
        a.solid("M3 0C8 -18 24 -32 38 -26C50 -20 44 0 30 2C20 4 10 3 3 0Z", ribbon, edge=4.5, rim=5)
        a.line("M12 -5C18 -12 26 -17 32 -16", dark(ribbon, 0.4), 3, 0.6)
        a.close()
    a.solid(box_path(54, 24, 20, 18, 7), ribbon, edge=4.5, rim=4)
    a.shine(27, 44, 9, 3.5, 0)


def gift(a, colour="#ff6f9d", ribbon="#ffd21f"):
    """A gift box with a bow, 128 by 128 units."""
    gift_body(a, colour, ribbon)
    gift_lid(a, colour, ribbon)


def save(a, name, border=None):
    a.border = border
    a.save("ui/" + name)


def write():
    a = Art((120, 120))
    panel(a, 2, 2, 116, 116)
    save(a, "panel", [34, 34, 34, 34])
    a = Art((60, 60))
    a.fill(box_path(1, 1, 58, 58, 16), "#e2b77a")
    a.fill(box_path(2.5, 2.5, 55, 55, 14.5), a.down("#f7dcae", "#ffeccb"))
    save(a, "panel-inner", [20, 20, 20, 20])
    a = Art((60, 60))
    a.fill(box_path(1, 1, 58, 58, 16), "#2b3f78", 0.75)
    a.line(box_path(2, 2, 56, 56, 15), "#ffffff", 1.6, 0.25)
    save(a, "panel-dark", [20, 20, 20, 20])
    a = Art((64, 54))
    a.fill(box_path(1, 2, 62, 51, 17), "#d59a55")
    a.fill(box_path(1, 1, 62, 49, 17), "#e0ad6a")
    a.fill(box_path(2.5, 2.5, 59, 46, 15.5), a.down("#ffffff", "#fff1d6"))
    save(a, "row", [20, 20, 20, 20])
    # The player's own row in the list of friends.
    a = Art((64, 54))
    a.fill(box_path(1, 1, 62, 49, 17), "#8c8c8c", 0.5)
    a.fill(box_path(3, 3, 58, 45, 15), "#ffffff", 0.35)
    save(a, "row-own", [20, 20, 20, 20])

    # The title ribbon: tails behind, the band in front. Its ends keep their size.
    a = Art((300, 74))
    for s, x in ((1, 0), (-1, 300)):
        a.open(0, (x, 0), (s, 1))
        a.solid(
            round_path([(3, 24), (52, 20), (52, 70), (3, 70), (16, 47)], 4),
            dark("#ff5f8f", 0.18),
            edge=3,
            rim=3,
        )
        a.fill("M30 58L52 58V71Z", dark("#ff5f8f", 0.6))
        a.close()
    a.solid(
        "M36 4H264C269 4 271 7 271 11V52C271 57 268 59 264 59H36C32 59 29 57 29 52V11C29 7 31 4 36 4Z",
        "#ff5f8f",
        edge=3,
        rim=4,
        paint=a.down("#ff9cbc", ("#ff5f8f", 0.5), "#ee4178"),
    )
    a.line("M38 11H262M38 52H262", "#ffe3ec", 1.8, 0.85, 'stroke-dasharray="5 6"')
    save(a, "ribbon", [64, 20, 64, 20])

    for name, colour in BUTTONS.items():
        for state in ("", "-pressed"):
            a = Art((100, 66))
            button(a, 100, 66, colour, bool(state), 22)
            save(a, "button-%s%s" % (name, state), [30, 28, 30, 32])
            if name in ("blue", "orange"):
                a = Art((58, 62))
                button(a, 58, 62, colour, bool(state), 30)
                save(a, "round-%s%s" % (name, state))
    a = Art((100, 66))
    button(a, 100, 66, "#b3a6b0", False, 22)
    save(a, "button-off", [30, 28, 30, 32])
    a = Art((104, 70))  # the margin avoids jagged edges, since the game rotates this picture
    a.open(at=(2, 2))
    button(a, 100, 66, BUTTONS["red"], False, 22)
    a.close()
    save(a, "hard", [32, 30, 32, 34])

    for name, draw in ICONS.items():
        a = Art((40, 40))
        icon(a, draw, 20, 19)
        save(a, "icon-" + name)
    for name, colour, draw in (
        ("close", "red", cross),
        ("pause", "blue", bars),
        ("arrow-left", "orange", left),
        ("plus", "green", plus),
    ):
        a = Art((58, 62))
        button(a, 58, 62, BUTTONS[colour], False, 30)
        icon(a, draw, 29, 27)
        save(a, "button-" + name)

    a = Art((80, 28))
    a.fill(box_path(0, 0, 80, 28, 14), "#5d2a5a")
    a.fill(box_path(2, 2, 76, 24, 12), a.down("#43204a", "#7b4a78"))
    save(a, "bar-back", [15, 13, 15, 13])
    for name, c in (("yellow", "#ffc51f"), ("green", "#62d236"), ("pink", "#ff6a9a")):
        a = Art((70, 20))
        a.fill(box_path(0, 0, 70, 20, 10), a.down(light(c, 0.45), (c, 0.5), dark(c, 0.15)))
        a.fill(box_path(6, 2.5, 58, 5.5, 2.7), WHITE, 0.6)
        save(a, "bar-fill-" + name, [11, 9, 11, 9])

    for name, full in (("full", True), ("empty", False)):
        a = Art((72, 72))
        star(a, 36, 38, 33, full)
        save(a, "star-" + name)
        a = Art((26, 26), (72, 72))
        star(a, 36, 38, 33, full)
        save(a, "star-small-" + name)

    a = Art((34, 34))
    a.solid(ellipse_path(17, 17, 15.5), "#f2304d", edge=0, rim=2.5)
    a.line(ellipse_path(17, 17, 14.6), WHITE, 2.6)
    save(a, "badge")
    a = Art((84, 72))
    a.shadow(42, 66, 38, 5, 0.35)
    a.solid(ellipse_path(42, 12, 7), "#ffd21f", edge=2.5, rim=2)
    a.solid("M8 54C8 30 22 16 42 16C62 16 76 30 76 54Z", "#ffd21f", edge=3, rim=5)
    a.shine(25, 32, 4, 10, 35)
    a.solid(box_path(4, 52, 76, 13, 6), "#ff7fa8", edge=3, rim=3)
    save(a, "order-bell")
    a = Art((44, 44), (100, 100))
    coin(a, 50, 50, 45)
    save(a, "coin")
    for name, half in (
        ("heart-left", "M-10 -10H52L43 24L57 42L44 62L52 110H-10Z"),
        ("heart-right", "M110 -10H52L43 24L57 42L44 62L52 110H110Z"),
    ):
        a = Art((46, 44), (100, 96))
        a.add("<g %s>" % a.clip(half))
        a.solid(heart(50, 49, 45), "#ff3d63", edge=5)
        a.add("<g %s>" % a.clip(heart(50, 49, 45)))
        a.line("M52 -10L43 24L57 42L44 62L52 110", "#9c2651", 6)
        a.close()
        a.close()
        save(a, name)
    a = Art((52, 30), (104, 60))
    loop = "M52 30C40 8 12 10 12 30C12 50 40 52 52 30C64 8 92 10 92 30C92 50 64 52 52 30Z"
    a.line(loop, "#8a4a06", 21)
    a.line(loop, "#ffd21f", 13)
    a.line(loop, "#fff3b0", 4)
    save(a, "infinity")
    for name, c in (("heart", "#ff3d63"), ("heart-empty", "#a98ba3")):
        a = Art((46, 44), (100, 96))
        a.solid(heart(50, 49, 45), c, edge=5)
        a.shine(27, 31, 12, 7, -40)
        save(a, name)
        if name == "heart":
            a.size = (96, 92)
            a.save("rewards/heart")

    # The HUD above the board.
    a = Art((104, 92))
    a.solid(ellipse_path(52, 46, 48, 42), "#ff7fa8", edge=3, rim=5, paint=a.down("#ffb3cc", "#ff6a9a"))
    a.fill(ellipse_path(52, 46, 39, 33), "#c8497c")
    a.fill(ellipse_path(52, 47, 37.5, 31.5), a.down("#fff6e3", "#fffefa"))
    save(a, "moves-plate")
    a = Art((220, 50))
    a.solid(box_path(2, 10, 216, 34, 17), "#ff7fa8", edge=3, rim=4, paint=a.down("#ffb3cc", "#ff6a9a"))
    a.fill(box_path(9, 17, 202, 20, 10), a.down("#43204a", "#7b4a78"))
    save(a, "score-bar-back", [24, 24, 24, 24])
    a = Art((8, 26))
    a.fill(box_path(2, 0, 4, 26, 2), "#fff6e3")
    save(a, "score-bar-mark")
    a = Art((120, 96))
    bubble = "M24 4H96C109 4 116 12 116 24V52C116 64 109 72 96 72H70L58 91C56 93 53 92 53 89L52 72H24C11 72 4 64 4 52V24C4 12 11 4 24 4Z"
    a.solid(
        bubble, "#fff6e3", edge=3.5, rim=4, paint=a.down("#ffffff", "#fff0d2"), outline="#b5653f", shade=0.15
    )
    save(a, "order-bubble")
    # A speech bubble. Its tail is a separate picture, since only the bubble is stretched.
    a = Art((72, 68))
    a.solid(box_path(4, 4, 64, 60, 20), "#fff6e3", edge=3.5, rim=4, paint=a.down("#ffffff", "#fff0d2"), outline="#b5653f", shade=0.15)
    save(a, "tip", [26, 26, 26, 26])
    a = Art((36, 32))
    a.fill("M6 0H30L18 25C16 28 13 27 12.6 24Z", "#fff0d4")
    a.line("M5.5 3L12.6 24C13 27 16 28 18 25L30.5 3", "#b5653f", 3.5)
    save(a, "tip-tail")
    a = Art((44, 44))
    a.solid(ellipse_path(22, 22, 19.5), "#57c930", edge=2.6, rim=3)
    icon(a, check, 22, 22, 0.85)
    save(a, "checkmark")
    a = Art((46, 54), (92, 108))
    a.line("M27 50V33C27 9 65 9 65 33V50", "#6c4a1a", 19)
    a.line("M27 50V33C27 9 65 9 65 33V50", a.down("#ffffff", "#b9c8da"), 10)
    a.solid(box_path(10, 44, 72, 56, 15), "#ffb71f", outline="#8a4a0a")
    a.disc(46, 67, 8.5, "#8a4a0a")
    a.line("M46 68V83", "#8a4a0a", 8)
    a.shine(23, 54, 8, 4, -20)
    save(a, "lock")
    a = Art((84, 84), (128, 128))
    gift(a, "#8e5be8", "#6fe0ff")
    icon(a, question, 64, 88, 1.15)
    save(a, "mystery-box")

    for name, ring, paper in (
        ("", "#ff9dbd", ("#fff9ec", "#ffe6c0")),
        ("-selected", "#ffd21f", ("#fffce0", "#ffef9a")),
        ("-locked", "#b7a7b8", ("#dccfd8", "#c2b1c0")),
    ):
        a = Art((76, 76))
        panel(a, 2, 2, 72, 72, 22, dark(ring, 0.5), ring, a.down(*paper))
        save(a, "booster-slot" + name)
    for name, c, x in (("on", "#57c930", 56), ("off", "#b7a7b8", 24)):
        a = Art((80, 44))
        a.fill(box_path(1, 3, 78, 38, 19), dark(c, 0.5))
        a.fill(box_path(3.5, 5.5, 73, 33, 16.5), a.down(dark(c, 0.15), light(c, 0.2)))
        a.solid(ellipse_path(x, 22, 18), "#fff6e3", edge=2.5, rim=3, outline=dark(c, 0.5), shade=0.25)
        save(a, "toggle-" + name)

    a = Art((8, 8))
    a.add('<rect width="8" height="8" fill="#ffffff"/>')
    save(a, "white")
    a = Art((160, 160))
    a.disc(80, 80, 80, a.glow((WHITE, 0, 1), (WHITE, 0.35, 0.55), (WHITE, 0.7, 0.13), (WHITE, 1, 0)))
    save(a, "glow")
    a = Art((16, 64))
    a.fill("M0 0H16V64H0Z", a.down((WHITE, 0, 1), (WHITE, 0.25, 0.84), (WHITE, 0.5, 0.5), (WHITE, 0.75, 0.16), (WHITE, 1, 0)))
    save(a, "fade")
    a = Art((320, 320))
    for i in range(12):
        t, k = math.radians(i * 30), math.radians(7)
        a.fill(
            "M160 160L%s %sL%s %sZ"
            % tuple(
                num(v)
                for v in (
                    160 + 158 * math.cos(t - k),
                    160 + 158 * math.sin(t - k),
                    160 + 158 * math.cos(t + k),
                    160 + 158 * math.sin(t + k),
                )
            ),
            "url(#rays)",
        )
    a.defs.append(
        '<radialGradient id="rays" gradientUnits="userSpaceOnUse" cx="160" cy="160" r="158"><stop offset="0" stop-color="#fffbe0" stop-opacity="0.9"/>'
        '<stop offset="1" stop-color="#fff0a0" stop-opacity="0"/></radialGradient>'
    )
    save(a, "rays")
    a = Art((40, 40))
    a.disc(20, 20, 16, a.glow((WHITE, 0, 0.7), (WHITE, 1, 0)))
    a.fill(star_path(20, 20, 19, 3.4, 4, 1), WHITE)
    save(a, "sparkle")
    a = Art((12, 18))
    a.fill(box_path(1, 1, 10, 16, 2.5), WHITE)
    save(a, "confetti")
    a = Art((24, 16))
    a.line("M3 8C7 0 10 16 14 8S20 4 21 9", WHITE, 4)
    save(a, "confetti-curl")
