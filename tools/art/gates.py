"""The road with the boss markers, for the popups of gates."""
from backgrounds import cloud
from brush import *
from worlds import bush, fir


def seaside(a, w, h):
    a.fill("M0 112H%dV%dH0Z" % (w, h), a.down("#2aa9dd", ("#5fd8d8", 0.3), "#8cecdf"))
    for x, y, l in ((30, 122, 40), (150, 118, 26), (250, 124, 44), (360, 120, 30)):
        a.line("M%d %dh%d" % (x, y, l), WHITE, 2, 0.6)
    a.fill("M0 138Q110 128 220 136T%d 132V%dH0Z" % (w, h), a.down("#ffe6b0", "#f7cf8c"))


def meadows(a, w, h):
    a.fill("M0 120Q60 84 130 108T270 96T%d 104V%dH0Z" % (w, h), a.down("#b6e58a", "#8fd06a"))
    a.fill("M0 136Q90 112 190 130T%d 122V%dH0Z" % (w, h), a.down("#9ddc66", "#74c24a"))
    for x, y, s in ((46, 148, 0.42), (178, 145, 0.3), (300, 148, 0.36), (404, 146, 0.45)):
        a.open(0, (x, y), s)
        bush(a, 0, 0, 28)
        a.close()


def snow(a, w, h):
    for x, high in ((70, 58), (196, 44), (330, 62), (420, 40)):
        a.fill("M%d 132L%d %dL%d 132Z" % (x - high * 1.3, x, 132 - high, x + high * 1.3), a.down("#ffffff", "#a9c8f2"))
    a.fill("M0 126Q90 112 200 124T%d 114V%dH0Z" % (w, h), a.down("#ffffff", "#dcebff"))
    for x, y, s in ((30, 152, 0.34), (66, 148, 0.26), (232, 150, 0.28), (372, 148, 0.3), (412, 153, 0.36)):
        fir(a, x, y, s, snow=True)


def road(a, land, verge):
    """A landscape with the truck's road."""
    w, h = a.box
    frame = box_path(2, 2, w - 4, h - 4, 22)
    a.add("<g %s>" % a.clip(frame))
    a.fill("M0 0H%dV%dH0Z" % (w, h), a.down("#5fc6f7", ("#b9ecff", 0.6), "#d8f6ff"))
    cloud(a, 20, 8, 0.55, 0.9)
    cloud(a, 300, 18, 0.7, 0.9)
    land(a, w, h)
    a.fill("M0 158H%dV196H0Z" % w, a.down("#b79ac0", "#9a7fab"))
    a.fill("M0 158H%dV162H0Z" % w, "#fff6e3")
    for x in range(14, w, 58):
        a.fill(box_path(x, 179, 30, 4, 2), "#fff6e3", 0.85)
    a.fill("M0 196H%dV%dH0Z" % (w, h), a.down(*verge))
    a.close()
    a.line(frame, "#eda64c", 4)


def write():
    for name, land, verge in (
        ("road", seaside, ("#8fd45a", "#63b844")),
        ("road-hills", meadows, ("#8fd45a", "#63b844")),
        ("road-peak", snow, ("#ffffff", "#cfe0fa")),
    ):
        a = Art((440, 214))
        road(a, land, verge)
        a.save("gates/" + name)

    # The marker of a boss that the player hasn't reached yet.
    a = Art((96, 96), (192, 192))
    a.solid(ellipse_path(96, 96, 88), "#8f7aa8", edge=7, rim=9)
    a.solid(ellipse_path(96, 96, 70), "#6d5a8a", edge=0, rim=8, shade=0.1)
    a.line("M72 88V72A24 24 0 0 1 120 72V88", "#4a2a5c", 18)
    a.line("M72 88V72A24 24 0 0 1 120 72V88", "#efe6ff", 9)
    a.solid(box_path(56, 84, 80, 60, 14), "#ffbf1f", edge=6, rim=8)
    a.disc(96, 108, 8, "#8a4a0a")
    a.fill("M91 108H101L104 128H88Z", "#8a4a0a")
    a.save("gates/mark-locked")

    # The marker of a beaten boss.
    a = Art((96, 96), (192, 192))
    a.solid(ellipse_path(96, 96, 88), "#ffc21f", edge=7, rim=9, outline="#a85a0a", paint=a.down("#fff09a", "#ffb51a"))
    a.solid(ellipse_path(96, 96, 68), "#57c930", edge=5, rim=8, outline="#a85a0a")
    a.line("M64 98L86 120L130 72", "#2e6b1d", 26, 0.5)
    a.line("M64 96L86 118L130 70", WHITE, 20)
    a.save("gates/mark-done")

    # The dotted line between two markers.
    a = Art((34, 14), (68, 28))
    for x in (10, 34, 58):
        a.disc(x, 15, 9, "#a8622a", alpha=0.55)
        a.disc(x, 13, 8, "#fff6e3")
    a.save("gates/mark-line")
