"""Art for deliveries: the van on the drawer's tab, and the speech bubble."""
from brush import *


def van(a):
    """An ice cream van, seen from the side."""
    a.solid(box_path(10, 34, 70, 62, 11), "#ffe6b0", edge=5, rim=6)
    a.solid("M78 50H98C104 50 107 53 110 58L119 74C120 76 121 79 121 82V90C121 94 119 96 115 96H78Z", "#ff7fa8", edge=5, rim=6)
    a.solid("M86 58H97C100 58 102 59 104 62L109 72H86Z", "#8fd9ff", edge=4, rim=0)
    a.solid("M6 30H84L88 48C82 56 72 56 66 49C60 56 50 56 46 49C40 56 30 56 26 49C20 56 8 56 2 48Z", "#ff5f8f", edge=5, rim=5)
    for x in (34, 96):
        a.solid(ellipse_path(x, 98, 15), "#7a4226", edge=5, rim=0)
        a.disc(x, 98, 6, "#fff1d6")


def write():
    a = Art((54, 54), (128, 128))
    van(a)
    a.save("drawer/icon-deliveries")

    # The tail points at the speaker's head, on the left.
    a = Art((120, 96), border=(48, 64, 30, 30))
    d = "M36 3H97C108 3 117 12 117 23V73C117 84 108 93 97 93H41C30 93 21 84 21 73V60L5 49C2 47 3 44 6 43L21 41V18C21 9 27 3 36 3Z"
    a.solid(d, "#fff6e3", edge=3.5, rim=4, paint=a.down("#ffffff", "#fff0d2"), outline="#b5653f", shade=0.15)
    a.save("ui/chat-bubble")
