"""Drawing functions shared by all art: colours, light and outlines. Light falls from the upper left; outlines use
a darker tone of the shape that they surround, never black."""
import math
import os

ROOT = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "..", "data", "art")

# The palette. data/art/palette.md documents its use.
RED, BLU, GRN, PRP, ORG, YLW = "#f5324f", "#1fa0f2", "#5ccb35", "#a44be8", "#ff8a14", "#ffd21f"
PIECES = {"red": RED, "blu": BLU, "grn": GRN, "prp": PRP, "org": ORG, "ylw": YLW}
CREAM, VANILLA, WAFFLE, CHOCOLATE = "#fff6e3", "#ffe6b0", "#eda64c", "#7a4226"
PINK, MINT, SKY, TEAL, NAVY = "#ff7fa8", "#7fe3cf", "#8fd9ff", "#19b5b0", "#2b3f78"
WHITE = "#ffffff"


def rgb(c):
    return [int(c[i : i + 2], 16) for i in (1, 3, 5)]


def mix(a, b, t):
    return "#" + "".join("%02x" % round(x + (y - x) * t) for x, y in zip(rgb(a), rgb(b)))


def light(c, t=0.35):
    return mix(c, "#fffbe8", t)


def dark(c, t=0.35):
    """Darkens a colour by mixing in plum instead of black."""
    return mix(c, "#3a0f3f", t)


def num(v):
    return ("%.2f" % v).rstrip("0").rstrip(".")


def ellipse_path(cx, cy, rx, ry=None):
    ry = ry or rx
    return "M%s %sa%s %s 0 1 0 %s 0a%s %s 0 1 0 %s 0Z" % tuple(
        num(v) for v in (cx - rx, cy, rx, ry, 2 * rx, rx, ry, -2 * rx)
    )


def box_path(x, y, w, h, r):
    r = min(r, w / 2, h / 2)
    return (
        "M%s %sh%sa%s %s 0 0 1 %s %sv%sa%s %s 0 0 1 %s %sh%sa%s %s 0 0 1 %s %sv%sa%s %s 0 0 1 %s %sZ"
        % tuple(
            num(v)
            for v in (
                x + r,
                y,
                w - 2 * r,
                r,
                r,
                r,
                r,
                h - 2 * r,
                r,
                r,
                -r,
                r,
                -(w - 2 * r),
                r,
                r,
                -r,
                -r,
                -(h - 2 * r),
                r,
                r,
                r,
                -r,
            )
        )
    )


def round_path(points, radius):
    """A closed polygon with rounded corners."""
    out, n = [], len(points)
    for i in range(n):
        (px, py), (x, y), (nx, ny) = points[i - 1], points[i], points[(i + 1) % n]
        a, b = math.hypot(px - x, py - y), math.hypot(nx - x, ny - y)
        r = radius[i] if isinstance(radius, (list, tuple)) else radius
        ra, rb = min(r, a / 2) / a, min(r, b / 2) / b
        out.append(
            "%s%s %sQ%s %s %s %s"
            % (
                "L" if i else "M",
                num(x + (px - x) * ra),
                num(y + (py - y) * ra),
                num(x),
                num(y),
                num(x + (nx - x) * rb),
                num(y + (ny - y) * rb),
            )
        )
    return "".join(out) + "Z"


def star_path(cx, cy, outer, inner, points=5, radius=6, turn=-90):
    pts = []
    for i in range(points * 2):
        a, r = math.radians(turn + i * 180 / points), inner if i % 2 else outer
        pts.append((cx + r * math.cos(a), cy + r * math.sin(a)))
    return round_path(pts, [radius if i % 2 == 0 else radius * 0.7 for i in range(points * 2)])


def wave_ring(cx, cy, r, depth, waves, turn=0):
    """A circle with a wavy edge, for example icing."""
    n = waves * 2
    pts = [
        (
            cx + (r + (depth if i % 2 else -depth)) * math.cos(math.radians(turn) + i * math.pi / waves),
            cy + (r + (depth if i % 2 else -depth)) * math.sin(math.radians(turn) + i * math.pi / waves),
        )
        for i in range(n)
    ]
    return smooth_path(pts)


def smooth_path(pts, closed=True):
    """A curve through all points."""
    n, out = len(pts), ["M%s %s" % (num(pts[0][0]), num(pts[0][1]))]
    for i in range(n if closed else n - 1):
        g = (lambda k: pts[k % n]) if closed else (lambda k: pts[max(0, min(n - 1, k))])
        p0, p1, p2, p3 = g(i - 1), g(i), g(i + 1), g(i + 2)
        out.append(
            "C%s %s %s %s %s %s"
            % tuple(
                num(v)
                for v in (
                    p1[0] + (p2[0] - p0[0]) / 6,
                    p1[1] + (p2[1] - p0[1]) / 6,
                    p2[0] - (p3[0] - p1[0]) / 6,
                    p2[1] - (p3[1] - p1[1]) / 6,
                    p2[0],
                    p2[1],
                )
            )
        )
    return "".join(out) + ("Z" if closed else "")


class Art:
    """One SVG file being drawn. `size` is its size on a screen 540 wide, `box` the size of its coordinate system.
    `border` is the nine-slice border, which isn't stretched: left, top, right, bottom. `pivot` is the point that is
    placed on the owner's position, as fractions of the size from the lower left."""

    def __init__(self, size, box=None, border=None, pivot=None):
        self.size, self.box, self.border, self.pivot = size, box or size, border, pivot
        self.defs, self.body, self._made = [], [], {}

    def _def(self, text, close):
        key = (text, close)
        if key not in self._made:
            self._made[key] = "d%d" % len(self._made)
            self.defs.append(text.replace("@", self._made[key], 1) + close)
        return self._made[key]

    def _stops(self, stops):
        out = []
        for i, s in enumerate(stops):
            c, at, o = (s + (None, None))[:3] if isinstance(s, tuple) else (s, None, None)
            at = i / (len(stops) - 1) if at is None else at
            out.append(
                '<stop offset="%s" stop-color="%s"%s/>'
                % (num(at), c, "" if o is None else ' stop-opacity="%s"' % num(o))
            )
        return "".join(out)

    def down(self, *stops, x=0, y=1, x0=0, y0=0):
        return "url(#%s)" % self._def(
            '<linearGradient id="@" x1="%s" y1="%s" x2="%s" y2="%s">' % (x0, y0, x, y) + self._stops(stops),
            "</linearGradient>",
        )

    def glow(self, *stops, cx=0.5, cy=0.5, r=0.5):
        return "url(#%s)" % self._def(
            '<radialGradient id="@" cx="%s" cy="%s" r="%s">' % (cx, cy, r) + self._stops(stops),
            "</radialGradient>",
        )

    def clip(self, d):
        return 'clip-path="url(#%s)"' % self._def('<clipPath id="@"><path d="%s"/>' % d, "</clipPath>")

    def add(self, text):
        self.body.append(text)

    def open(self, turn=0, at=(0, 0), scale=1, about=(0, 0), alpha=1):
        t = "translate(%s %s)" % (num(at[0] + about[0]), num(at[1] + about[1]))
        t += " rotate(%s)" % num(turn) if turn else ""
        t += (
            (" scale(%s)" % num(scale) if not isinstance(scale, tuple) else " scale(%s %s)" % scale)
            if scale != 1
            else ""
        )
        t += " translate(%s %s)" % (num(-about[0]), num(-about[1])) if about != (0, 0) else ""
        self.add('<g transform="%s"%s>' % (t, "" if alpha == 1 else ' opacity="%s"' % num(alpha)))

    def close(self):
        self.add("</g>")

    def fill(self, d, paint, alpha=1, rule=""):
        self.add(
            '<path d="%s" fill="%s"%s%s/>'
            % (
                d,
                paint,
                "" if alpha == 1 else ' fill-opacity="%s"' % num(alpha),
                ' fill-rule="evenodd"' if rule else "",
            )
        )

    def line(self, d, paint, width, alpha=1, more=""):
        self.add(
            '<path d="%s" fill="none" stroke="%s" stroke-width="%s" stroke-linecap="round" stroke-linejoin="round"%s %s/>'
            % (d, paint, num(width), "" if alpha == 1 else ' stroke-opacity="%s"' % num(alpha), more)
        )

    def disc(self, cx, cy, rx, paint, ry=None, alpha=1, turn=0):
        self.add(
            '<ellipse cx="%s" cy="%s" rx="%s" ry="%s" fill="%s"%s%s/>'
            % (
                num(cx),
                num(cy),
                num(rx),
                num(ry or rx),
                paint,
                "" if alpha == 1 else ' fill-opacity="%s"' % num(alpha),
                ' transform="rotate(%s %s %s)"' % (num(turn), num(cx), num(cy)) if turn else "",
            )
        )

    def shine(self, cx, cy, rx, ry, turn=-35, alpha=0.85):
        """The wet highlight on the lit side."""
        self.disc(cx, cy, rx, self.down((WHITE, 0, alpha), (WHITE, 1, alpha * 0.35)), ry, turn=turn)

    def solid(
        self, d, colour, edge=5, rim=7, paint=None, inside=None, outline=None, rule="", lit=0.55, shade=0.4
    ):
        """A glossy body: colour from light to deep, a lit rim at the upper left, a shaded one at the lower right,
        and the outline. `inside` draws details on the body, below the highlights."""
        self.fill(d, paint or self.down(light(colour, 0.3), (colour, 0.45), dark(colour, 0.14)), rule=rule)
        self.add("<g %s>" % self.clip(d))
        if inside:
            inside()
        if rim:
            self.add('<g transform="translate(%s %s)">' % (num(-rim * 0.28), num(-rim * 0.5)))
            self.line(d, dark(colour, 0.45), rim * 1.7, shade)
            self.close()
            self.add('<g transform="translate(%s %s)">' % (num(rim * 0.42), num(rim * 0.6)))
            self.line(d, light(colour, 0.8), rim, lit)
            self.close()
        self.close()
        if edge:
            self.line(d, outline or dark(colour, 0.5), edge)

    def shadow(self, cx, cy, rx, ry, alpha=0.3):
        self.disc(
            cx,
            cy,
            rx,
            self.glow(("#3a0f3f", 0, alpha), ("#3a0f3f", 0.55, alpha * 0.7), ("#3a0f3f", 1, 0)),
            ry,
        )

    def text(self):
        more = "".join(
            ' data-%s="%s"' % (k, " ".join(num(n) for n in v))
            for k, v in (("border", self.border), ("pivot", self.pivot))
            if v
        )
        return (
            '<svg xmlns="http://www.w3.org/2000/svg" width="%s" height="%s" viewBox="0 0 %s %s"%s>\n%s%s\n</svg>\n'
            % (
                num(self.size[0]),
                num(self.size[1]),
                num(self.box[0]),
                num(self.box[1]),
                more,
                "<defs>%s</defs>\n" % "\n".join(self.defs) if self.defs else "",
                "\n".join(self.body),
            )
        )

    def save(self, name):
        # Pictures that only wide windows show are in a separate folder.
        path = os.path.join(ROOT, *(["..", "wide-art"] if name.startswith("sides/") else []), name + ".svg")
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(path, "w") as f:
            f.write(self.text())
