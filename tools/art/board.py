"""The board under and around the pieces: cells, the border of the grid, selection and hint."""
from brush import *
from pieces import CELL, BOX

THICK = 9  # the border around the board, outside its cells
FILLET = 7  # radius of inner corners
INNER, MILK, PIPE, OUTER = "#33407e", "#fffaf0", "#ffd9e4", "#c8497c"


def strip(a, side):
    """A border segment, exactly one cell long, so that neighbours join without a gap."""
    long, rings = 58, ((0, THICK, OUTER), (0, THICK - 1.6, PIPE), (0, THICK - 3, MILK), (0, 1.3, INNER))
    for start, end, paint in rings:
        x, y, w, h = {
            "top": (0, THICK - end, long, end - start),
            "bottom": (0, start, long, end - start),
            "left": (THICK - end, 0, end - start, long),
            "right": (start, 0, end - start, long),
        }[side]
        a.add(
            '<rect x="%s" y="%s" width="%s" height="%s" fill="%s"/>' % (num(x), num(y), num(w), num(h), paint)
        )


def write():
    for name, top, bottom in (("a", "#4a5fa6", "#43579c"), ("b", "#566db5", "#4e64ab")):
        a = Art(CELL)
        a.add('<rect width="58" height="58" fill="%s"/>' % a.down(top, bottom))
        a.fill(box_path(2, 2, 54, 54, 11), "#ffffff", 0.07)
        a.save("board/cell-" + name)

    for side in ("top", "bottom", "left", "right"):
        a = Art((58, THICK) if side in ("top", "bottom") else (THICK, 58))
        strip(a, side)
        a.save("board/border-" + side)

    for vertical in ("top", "bottom"):
        for across in ("left", "right"):
            # The border of an outer corner is drawn as discs around the corner of its cell.
            cx, cy = THICK if across == "left" else 0, THICK if vertical == "top" else 0
            a = Art((THICK, THICK))
            for r, paint in ((THICK, OUTER), (THICK - 1.6, PIPE), (THICK - 3, MILK), (1.3, INNER)):
                a.disc(cx, cy, r, paint)
            a.save("board/border-outer-%s-%s" % (vertical, across))

            # An inner corner fills the named corner of an empty cell between two cells of the board.
            size = THICK + FILLET
            a = Art((size, size))
            a.open(
                0,
                (0 if across == "left" else size, 0 if vertical == "top" else size),
                (1 if across == "left" else -1, 1 if vertical == "top" else -1),
            )
            for edge, paint in ((THICK, OUTER), (THICK - 1.6, PIPE), (THICK - 3, MILK)):
                r = size - edge
                a.fill(
                    "M0 0H%sV%sA%s %s 0 0 0 %s %sH0Z" % tuple(num(v) for v in (size, edge, r, r, edge, size)),
                    paint,
                )
            # The inner edge of the border is also rounded. The cells' colour fills the gap.
            a.fill("M0 0H%sV1.3H10A8.7 8.7 0 0 0 1.3 10V%sH0Z" % (size, size), INNER)
            a.fill("M0 0H8.7A8.7 8.7 0 0 0 0 8.7Z", "#4b60a7")
            a.close()
            a.save("board/border-inner-%s-%s" % (vertical, across))

    a = Art((84, 84), (168, 168))
    a.disc(
        84,
        84,
        84,
        a.glow(("#fffbe0", 0, 0.95), ("#ffeb8a", 0.5, 0.75), ("#ffd94a", 0.8, 0.25), ("#ffd21f", 1, 0)),
    )
    a.save("board/hint-glow")
