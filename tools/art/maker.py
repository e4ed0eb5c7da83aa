"""The studio's logo: a crow on a weathervane."""
import math
from brush import *

PLUM, GOLD = "#4b3a78", "#ffb82e"


def write():
    a = Art((170, 190))
    a.solid("M77 40H93V150H77Z", GOLD, edge=4, rim=4)
    a.solid("M22 188C30 158 60 144 85 144S140 158 148 188Z", "#ff7fa8", edge=5, rim=7)
    a.line("M40 176C52 162 68 157 85 157", WHITE, 4, 0.5)
    a.solid(ellipse_path(85, 42, 13), GOLD, edge=4, rim=4)
    a.save("ui/maker-pole")

    a = Art((300, 180))
    a.solid("M48 132H236V144H48Z", GOLD, edge=4, rim=3)
    a.solid(round_path([(232, 110), (290, 138), (232, 166)], 7), GOLD, edge=5, rim=6)
    a.solid(round_path([(14, 108), (62, 116), (62, 160), (14, 168), (30, 138)], 5), GOLD, edge=5, rim=6)
    # The crow faces in the direction of the arrow.
    a.solid("M112 92C84 90 62 98 44 88C66 82 84 60 112 58Z", dark(PLUM, 0.15), edge=5, rim=5)
    a.line("M136 112V132M160 112V132", "#ff9420", 6)
    a.solid("M94 84C94 48 126 40 146 40C150 18 170 8 188 12C208 16 216 34 210 50C206 92 178 118 142 116C112 114 94 104 94 84Z", PLUM, edge=5, rim=8)
    a.solid("M208 32C226 32 238 40 246 50C232 54 218 54 206 52Z", "#ff9420", edge=4, rim=4)
    a.solid("M102 78C112 62 142 60 160 74C154 98 120 104 102 78Z", light(PLUM, 0.16), edge=4, rim=5)
    a.disc(187, 34, 9.5, WHITE)
    a.disc(190, 35, 5.2, "#2a1740")
    a.disc(188, 32.5, 1.9, WHITE)
    a.save("ui/maker-vane")
