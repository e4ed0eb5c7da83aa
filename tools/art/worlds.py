"""The painted worlds of the map, in seamless sections, and their templates, which align the nodes and the truck's path
with the painting."""
import json
import math
import os
import random
from brush import *
from backgrounds import bunting, cloud, palm
from pieces import SHAPES
from sights import *
from ui import heart

# W and S are the width and height of a section, SIDE is the width of the separate pictures on its left and right, which
# only wide windows show. END is the outer edge of these, measured from the middle.
W, S, SIDE = 760, 960, 480
END = W // 2 + SIDE
TEMPLATES = os.path.join(ROOT, "..", "templates", "map")


class World:
    """A road from below the map's lower edge to the exit at its top. `stops` are the truck's stops from node 1 on, each
    with the offset to the node's button; the last stop is before the portal. The y axis points up."""

    def __init__(self, name, stops, portal, shops=(), sections=3):
        self.name, self.stops, self.portal, self.shops, self.sections = name, stops, portal, shops, sections
        self.height = S * sections
        pts = [(stops[0][0] * 0.4, -120)] + [(x, y) for x, y, _, _ in stops]
        pts.append((portal[0], portal[1]))
        self.curves = []
        for i in range(len(pts) - 2):
            p0, p1, p2, p3 = pts[max(0, i - 1)], pts[i], pts[i + 1], pts[i + 2]
            self.curves.append(
                (
                    p1,
                    (p1[0] + (p2[0] - p0[0]) / 5, p1[1] + (p2[1] - p0[1]) / 5),
                    (p2[0] - (p3[0] - p1[0]) / 5, p2[1] - (p3[1] - p1[1]) / 5),
                    p2,
                )
            )

    def at(self, x, y):
        return x + W / 2, self.height - y

    def road(self, first=0, last=None):
        out = ""
        for i, curve in enumerate(self.curves[first:last]):
            p = [num(v) for point in curve for v in self.at(*point)]
            out += ("M%s %s" % (p[0], p[1]) if i == 0 else "") + "C%s %s %s %s %s %s" % tuple(p[2:])
        return out

    def nodes(self):
        """The positions of the nodes' buttons."""
        return [(x + dx, y + dy) for x, y, dx, dy in self.stops[:-1]]

    def paint(self, draw):
        """`draw(a, near, is_middle)` paints the whole world. `near(y, reach, action, x)` runs the action only if the
        picture shows that area, and returns whether it does."""
        for section in range(self.sections):
            for part, left, width in (("", -W // 2, W), ("-left", -END, SIDE), ("-right", W // 2, SIDE)):
                a = Art((width, S))
                bottom = section * S

                def near(y, reach, action=None, x=None):
                    aside = min(reach, 150)
                    is_seen = bottom - reach < y < bottom + S + reach and (x is None or left - aside < x < left + width + aside)
                    if is_seen and action:
                        a.open(0, self.at(0, y))
                        action()
                        a.close()
                    return is_seen

                a.open(0, (-W // 2 - left, bottom + S - self.height))
                draw(a, near, not part)
                a.close()
                a.save("%smap/%s-%d%s" % (part and "sides/", self.name, section + 1, part))

    def template(self, life, sky=(), sign=None):
        """`sign` is the position of the sign that announces further worlds."""
        half = (W / 2, self.height / 2)
        relative = lambda p: {"X": round(p[0] / half[0], 5), "Y": round((p[1] - half[1]) / half[1], 5)}
        road = [
            {"Points": [relative(p) for p in curve[1:]], "Mode": 1} for curve in self.curves[1:]
        ]
        place = {"AnchorMin": [0.5, 0], "AnchorMax": [0.5, 0]}
        frame = lambda i: dict(place, Position=[0, S * i + S // 2], Size=[W, S])
        contents, containers = [], []
        for i in range(self.sections):
            inside = lambda points: [(x, y - i * S - S / 2) for x, y in points if i * S <= y < (i + 1) * S]
            places = []
            for kind, points in (("Node", inside(self.nodes())), ("Shop", inside(self.shops))):
                for j, (x, y) in enumerate(points):
                    side = -1 if x > 0 else 1
                    friends = [{"Name": "Friends", "Rect": {"Position": [-side * 62, 34], "Size": [0, 0]}}]
                    places.append(
                        {
                            "Name": "%s%d" % (kind, j + 1),
                            "Rect": {"Position": [round(x), round(y)], "Size": [0, 0]},
                            **({"Children": friends} if kind == "Node" else {}),
                        }
                    )
            paths = lambda kind: [
                "Nodes/%d/%s" % (i + 1, p["Name"]) for p in places if p["Name"].startswith(kind)
            ]
            view = {
                "Content": "./Content",
                "NodePlacementTransforms": paths("Node"),
                "ShopNodePlacementTransforms": paths("Shop"),
                "NodeContainer": "Nodes/%d" % (i + 1),
            }
            closed = []
            if i == self.sections - 1:
                x, y = self.portal
                places.append(
                    {
                        "Use": "map/portal",
                        "Active": False,
                        "Rect": {"Position": [round(x), round(y - i * S - S / 2)]},
                    }
                )
                view["OptionalPortalButton"] = "Nodes/%d/Portal" % (i + 1)
                closed = [{"Use": "map/portal-closed", "Rect": places[-1]["Rect"]}]
                if sign:
                    at = [sign[0], round(sign[1] - i * S - S / 2)]
                    places.append({"Use": "map/coming-soon", "Active": False, "Rect": {"Position": at}, "Scale": [0.8, 0.8, 1]})
                    view["OptionalComingSoonSign"] = "Nodes/%d/ComingSoon" % (i + 1)
            moving, aside = [], []
            for n, entry in enumerate(life):
                x, y = entry["Rect"]["Position"]
                if i * S <= y < (i + 1) * S:
                    entry = dict(entry, Name="%s%d" % (entry["Name"], n), Rect=dict(entry["Rect"], Position=[x, round(y - i * S - S / 2)]))
                    (moving if abs(x) < W / 2 else aside).append(entry)
            name = "%s-%d" % (self.name, i + 1)
            save_template(name + "-sides", sides("map/" + name, aside))
            ground = {
                "Name": "Ground",
                "Rect": {"Size": [W, S]},
                "Components": {
                    "Image": {"Sprite": "map/" + name, "TakesTouches": False},
                    "SideScenery": {"Sides": "map/%s-sides" % name},
                },
            }
            contents.append(
                {
                    "Name": "Section%d" % (i + 1),
                    "Rect": frame(i),
                    "Components": {"WorldSectionView": view},
                    "Children": [{"Name": "Content", "Rect": {"Size": [W, S]}, "Children": [ground] + closed + moving}],
                }
            )
            containers.append({"Name": str(i + 1), "Rect": frame(i), "Children": places})
        world = {
            "Name": "World",
            "Rect": dict(place, Pivot=[0.5, 0], Size=[W, self.height]),
            "Components": {
                "SagaMapWorldView": {
                    "SectionViewList": [c["Name"] for c in contents],
                    "TruckPlacement": ".",
                },
                "BezierMap": {
                    "MapPieceContainer": ".",
                    "SplineData": {"StartingPoint": relative(self.curves[0][3]), "Curves": road},
                },
            },
            "Children": contents
            + [
                {
                    "Name": "Nodes",
                    "Rect": {"AnchorMin": [0, 0], "AnchorMax": [1, 1], "Size": [0, 0]},
                    "Children": containers,
                }
            ]
            + list(sky),
        }
        save_template(self.name, world)


def sides(picture, life=(), height=S):
    """The sides of a picture in wide windows: on each side three copies of its side picture, the second one mirrored so
    that the edges match."""
    parts = []
    for i in range(3):
        for side, name in ((-1, "left"), (1, "right")):
            parts.append(
                {
                    "Name": name.capitalize() + ("", "Again", "Far")[i],
                    "Rect": {"Position": [side * (W + SIDE + 2 * i * SIDE) // 2, 0], "Size": [SIDE, height]},
                    **({"Scale": [-1, 1, 1]} if i == 1 else {}),
                    "Components": {"Image": {"Sprite": "sides/%s-%s" % (picture, name), "TakesTouches": False}},
                }
            )
    return {"Name": "Sides", "Rect": {"Size": [0, 0]}, "Children": parts + list(life)}


def save_template(name, value):
    with open(os.path.join(TEMPLATES, name + ".json"), "w") as f:
        f.write(compact(value) + "\n")


def compact(value, depth=0):
    """Formats JSON for people: short values stay on one line."""
    line = json.dumps(value)
    if len(line) + depth * 2 <= 118 or not isinstance(value, (dict, list)):
        return line
    pad, end = "\n" + "  " * (depth + 1), "\n" + "  " * depth
    if isinstance(value, dict):
        parts = ["%s: %s" % (json.dumps(k), compact(v, depth + 1)) for k, v in value.items()]
        return "{" + pad + ("," + pad).join(parts) + end + "}"
    return "[" + pad + ("," + pad).join(compact(v, depth + 1) for v in value) + end + "]"


def alive(name, at, size, animator, pivot=(0.5, 0.5), speed=1, colour=None, turn=0):
    """An animated picture in front of the painting. Give its path if it isn't in the map's folder."""
    image = {"Sprite": name if "/" in name else "map/" + name, "TakesTouches": False}
    if colour:
        image["Color"] = colour
    picture = {"Name": "Picture", "Rect": {"Pivot": list(pivot), "Size": list(size)}, "Components": {"Image": image}}
    motion = {"Data": "map/" + animator, **({} if speed == 1 else {"Speed": speed})}
    return {
        "Name": name.split("/")[-1],
        "Rect": {"Position": list(at), "Size": [0, 0]},
        **({"Rotation": turn} if turn else {}),
        **({"Components": {"Animator": motion}} if animator else {}),
        "Children": [picture],
    }


def smoke(x, y, speed=1, colour="#FFFFFFC0"):
    """Puffs that rise from a chimney."""
    puffs = alive("effects/smoke", (x, y), (34, 34), "smoke", speed=speed, colour=colour)
    first = puffs["Children"][0]
    puffs["Children"] = [dict(first, Name=str(i + 1)) for i in range(3)]
    return puffs


def clouds(world, places):
    """Clouds above the map, with parallax and shadows on the ground."""
    sprite = lambda kind, w, colour: {"Image": {"Sprite": "backgrounds/cloud-%d" % kind, "Color": colour, "TakesTouches": False}}
    made = []
    for i, (x, y, w, kind) in enumerate(places):
        size = [w, round(w * 0.46)]
        for name, colour, at, depth in (("Shadow", "#3A0F3F24", [x + 40, y - 90], 0), ("Cloud", "#FFFFFFF0", [x, y], 0.22)):
            made.append(
                {
                    "Name": "%s%d" % (name, i + 1),
                    "Rect": {"AnchorMin": [0.5, 0], "AnchorMax": [0.5, 0], "Position": at, "Size": [0, 0]},
                    "Components": {
                        "Animator": {"Data": "map/drift", "Speed": round(0.8 + i % 3 * 0.2, 1)},
                        **({"ParallaxLayer": {"Depth": depth}} if depth else {}),
                    },
                    "Children": [{"Name": "Picture", "Rect": {"Size": size}, "Components": sprite(kind, w, colour)}],
                }
            )
    # All shadows lie below all clouds.
    return sorted(made, key=lambda m: m["Name"].startswith("Cloud"))


def dim_sides(a, world, strength=0.14):
    """Darkens the sides, which draws attention to the road."""
    edge = lambda at, alpha: ("#3a0f3f", at, alpha)
    a.add(
        '<rect x="%d" width="%d" height="%d" fill="%s"/>'
        % (
            -SIDE,
            2 * END,
            world.height,
            a.down(*[edge((END + x) / (2 * END), alpha) for x, alpha in ((-END, strength * 0.6), (-440, strength), (-167, 0), (167, 0), (440, strength), (END, strength * 0.6))], x=1, y=0),
        )
    )


# Objects of the seaside. x and y are the position on the ground.
def umbrella(a, x, y, s, c, towel="#fff6e3"):
    a.open(0, (x, y), s)
    a.shadow(18, 6, 66, 18, 0.35)
    a.open(-14, (22, 4))
    a.solid(box_path(-17, -28, 34, 58, 5), towel, edge=2.5, rim=3)
    for i in range(3):
        a.fill("M-15 %dh30v7h-30Z" % (-18 + i * 16), c, 0.75)
    a.close()
    a.line("M-4 2L-14 -78", "#a8683a", 7)
    a.line("M-5 0L-15 -78", "#fff0cf", 3)
    a.open(-8, (-14, -74))
    d = "M-62 8C-58 -34 -30 -52 0 -52C30 -52 58 -34 62 8C50 -2 40 -2 31 8C22 -2 10 -2 0 8C-10 -2 -22 -2 -31 8C-40 -2 -50 -2 -62 8Z"

    def stripes():
        a.fill("M0 -56C-12 -40 -30 -20 -31 12H0C-10 -20 -8 -40 0 -56Z", "#fffaf0")
        a.fill("M0 -56C20 -40 31 -20 31 12H64C58 -30 30 -52 0 -56Z", "#fffaf0")

    a.solid(d, c, edge=3.5, rim=7, inside=stripes)
    a.disc(0, -54, 5, "#ffd21f")
    a.close()
    a.close()


def castle(a, x, y, s=1):
    a.open(0, (x, y), s)
    a.shadow(0, 2, 62, 14, 0.3)
    for bx, w, h in ((-44, 30, 46), (14, 30, 46), (-20, 40, 66)):
        d = "M%d 4V%dh%sv8h%sv-8h%sv8h%sv-8h%sV4Z" % (bx, -h, *(num(w / 5) for _ in range(5)))
        a.solid(d, "#f0bd72", edge=3, rim=5)
    a.fill("M-8 4V-18A8 8 0 0 1 8 -18V4Z", "#a8683a")
    a.line("M0 -66V-88", "#8a5228", 3)
    a.solid("M1 -90L24 -82L1 -74Z", "#ff5f86", edge=2, rim=2)
    a.close()


def hut(a, x, y, s, c):
    a.open(0, (x, y), s)
    a.shadow(4, 2, 58, 14, 0.38)
    a.solid("M-40 2V-62H40V2Z", light(c, 0.5), edge=3.5, rim=6, outline=dark(c, 0.55))
    for i in range(-32, 40, 14):
        a.fill("M%d 0V-60h7V0Z" % i, c, 0.85)
    a.solid("M-14 2V-42A14 12 0 0 1 14 -42V2Z", "#fff6e3", edge=3, rim=4, outline=dark(c, 0.55))
    a.disc(8, -20, 2.6, "#8a5228")
    a.solid(round_path([(-52, -56), (0, -104), (52, -56), (44, -50), (0, -88), (-44, -50)], 3), "#fffaf0", edge=3.5, rim=3, outline=dark(c, 0.55))
    a.fill("M-38 -58L0 -90L38 -58Z", c)
    a.solid(heart(0, -68, 8), "#fffaf0", edge=0, rim=0)
    a.close()


def rock(a, x, y, r, c="#a9a3c4"):
    a.solid(
        round_path([(x - r, y), (x - r * 0.8, y - r * 0.6), (x - r * 0.1, y - r * 0.9), (x + r * 0.7, y - r * 0.5), (x + r, y), (x, y + r * 0.2)], r * 0.25),
        c, edge=3, rim=r * 0.16 + 2,
    )


def lighthouse(a, x, y, s=1):
    a.open(0, (x, y), s)
    a.disc(0, 16, 92, "#c8fff4", 22, 0.55)
    rock(a, -42, 14, 34)
    rock(a, 44, 16, 36)
    rock(a, 0, 20, 46)
    body = "M-30 0L-20 -150H20L30 0Z"

    def bands():
        for i in range(3):
            a.fill("M-40 %dH40V%dH-40Z" % (-28 - i * 50, -3 - i * 50), "#ff4f6e")

    a.solid(body, "#fffaf0", edge=4, rim=8, inside=bands, outline="#8f2442")
    a.solid(box_path(-30, -162, 60, 14, 5), "#ffd28a", edge=3.5, rim=3)
    a.solid(box_path(-16, -196, 32, 36, 5), "#fff08a", edge=3.5, rim=5, outline="#7a4412")
    a.line("M0 -195V-162", "#7a4412", 2.5)
    a.solid("M-24 -194C-18 -222 18 -222 24 -194Z", "#ff4f6e", edge=4, rim=6)
    a.disc(0, -220, 5, "#ffd21f")
    a.solid("M-8 0V-22A8 8 0 0 1 8 -22V0Z", "#7a4412", edge=0, rim=0)
    a.close()


def islet(a, x, y, s=1):
    a.open(0, (x, y), s)
    a.disc(0, 8, 104, "#a8fff0", 40, 0.5)
    a.disc(0, 6, 88, WHITE, 31, 0.6)
    a.solid(ellipse_path(0, 0, 80, 26), "#ffe3a0", edge=0, rim=7)
    a.disc(-10, -6, 52, "#8fdc6a", 14)
    palm(a, -6, -4, 0.72)
    palm(a, -26, 0, 0.5, -1)
    a.solid(ellipse_path(36, -2, 9, 7), "#ff9dbd", edge=2, rim=2)
    a.close()


def ball(a, x, y):
    d = lambda: (a.fill("M-15 -8a15 15 0 0 1 15 -15v30Z", "#ff5f86"), a.fill("M0 7a15 15 0 0 0 15 -15h-15Z", "#35b8e8"))
    a.open(0, (x, y))
    a.solid(ellipse_path(0, -8, 15), "#fffaf0", edge=3, rim=4, inside=d)
    a.close()


def rocks(a, x, y, r, aside):
    """Two rocks, the smaller one beside the larger."""
    rock(a, x, y + 10, r)
    rock(a, x + aside * r, y + 17, r * 0.66)


def lamp(a, x, y):
    a.shadow(x + 3, y, 14, 5, 0.3)
    a.line("M%s %sv-46" % (num(x), num(y)), "#8a5228", 8)
    a.line("M%s %sv-46" % (num(x - 1), num(y)), "#eda64c", 4)
    a.disc(x, y - 54, 26, a.glow(("#fff6b0", 0, 0.75), ("#fff6b0", 1, 0)))
    a.solid(ellipse_path(x, y - 54, 10), "#fff3a0", edge=3, rim=3, outline="#8a5228")


def tent(a, x, y, s, c):
    a.open(0, (x, y), s)
    a.shadow(0, 2, 96, 20, 0.4)
    a.solid("M-74 0V-58H74V0Z", "#fffaf0", edge=4, rim=7, outline=dark(c, 0.55))
    for i in range(-74, 74, 37):
        a.fill("M%d -2V-58h18V-2Z" % i, c)
    a.solid("M-20 2C-20 -36 -8 -48 0 -52C8 -48 20 -36 20 2Z", "#6b3a5c", edge=3.5, rim=0)
    roof = "M-92 -52C-50 -72 -18 -100 0 -140C18 -100 50 -72 92 -52C80 -40 68 -40 56 -52C46 -40 32 -40 20 -52C10 -40 -10 -40 -20 -52C-32 -40 -46 -40 -56 -52C-68 -40 -80 -40 -92 -52Z"

    def stripes():
        for side in (-1, 1):
            a.fill("M0 -144C%d -96 %d -70 %d -40H%dC%d -70 %d -100 0 -144Z" % (side * 12, side * 30, side * 38, side * 74, side * 56, side * 20), "#fffaf0")

    a.solid(roof, c, edge=4, rim=7, inside=stripes)
    a.line("M0 -138V-166", "#8a5228", 4)
    a.solid("M2 -168L34 -157L2 -146Z", "#ffd21f", edge=2.5, rim=2)
    a.close()


def bush(a, x, y, r, c="#4cbb55", berries="#ff5f7f"):
    a.shadow(x + 3, y + r * 0.1, r * 1.5, r * 0.35, 0.32)
    crown = [(-1.45, -0.1), (-1.5, -0.6), (-1.05, -0.9), (-0.95, -1.35), (-0.4, -1.5), (0, -1.75), (0.45, -1.5), (0.95, -1.3), (1.05, -0.85), (1.5, -0.55), (1.4, -0.1), (0.7, 0.07), (0, 0.02), (-0.7, 0.09)]
    a.solid(smooth_path([(x + u * r, y + v * r) for u, v in crown]), c, edge=2.5, rim=7)
    for t in range(5 if berries else 0):
        a.solid(ellipse_path(x + r * 0.75 * math.cos(t * 2.4), y - r * 0.75 + r * 0.5 * math.sin(t * 2.4), r * 0.14 + 1), berries, edge=1.5, rim=1)


def flower(a, x, y, c, r=5):
    a.line("M%s %sq2 %s 0 %s" % (num(x), num(y), num(r), num(r * 2)), "#3f9a45", 2)
    for i in range(5):
        t = math.radians(i * 72)
        a.disc(x + r * math.cos(t), y + r * math.sin(t), r * 0.75, c)
    a.disc(x, y, r * 0.6, "#ffd21f")


def tuft(a, x, y, c="#3f9f45"):
    a.line("M%s %sl-4 -10M%s %sv-13M%s %sl4 -10" % tuple(num(v) for v in (x, y, x + 3, y, x + 6, y)), c, 2.6, 0.8)


def place(a, near, things):
    """Draws objects from back to front, each given by its function, position and further arguments."""
    for thing, x, y, *more in sorted(things, key=lambda t: -t[2]):
        near(y, 260, lambda: thing(a, x, 0, *more), x)


def shadow_line(a, d, width):
    a.open(0, (5, 9))
    a.line(d, "#3a0f3f", width, 0.2)
    a.close()


def boardwalk(a, world, near):
    d = world.road() + "L%s %s" % tuple(num(v) for v in world.at(*world.portal))
    shadow_line(a, d, 92)
    for x, y in world.nodes()[:-1]:
        near(y, 90, lambda: a.disc(x + 4, 26, 70, "#3a0f3f", 50, 0.2))
    a.line(d, "#8a4a1f", 88)
    for x, y in world.nodes()[:-1]:
        near(y, 90, lambda: a.disc(x, 16, 70, "#8a4a1f", 52))
    a.line(d, "#ffe2ae", 82)
    for x, y in world.nodes()[:-1]:
        near(y, 90, lambda: a.disc(x, 13, 67, a.down("#ffe9c2", "#f6c98c"), 49))
    a.line(d, "#f6cf95", 70)
    # Planks are perpendicular to the road.
    a.line(d, "#c98a4e", 70, 0.55, 'stroke-dasharray="2.4 15.6" style="stroke-linecap:butt"')
    a.line(d, "#fff4d8", 70, 0.6, 'stroke-dasharray="2.4 15.6" stroke-dashoffset="-2.4" style="stroke-linecap:butt"')
    for x, y in world.nodes()[:-1]:
        near(y, 90, lambda: a.line(ellipse_path(x, 13, 57, 40), "#c98a4e", 2.4, 0.55))


def rails(a, world, near, low, high):
    """Rope railings along both sides, with gaps at the nodes."""
    platforms = [(x, y - 13) for x, y in world.nodes()[:-1]]
    is_open = lambda x, y: any(((x - px) / 80) ** 2 + ((y - py) / 62) ** 2 < 1 for px, py in platforms)
    for side in (-1, 1):
        run = []
        for x, y, nx, ny in list(along(world, 15)) + [(0, high + 1, 0, 0)]:
            x, y = x + nx * side * 39, y + ny * side * 39
            if low < y < high and not is_open(x, y):
                run.append((x, y))
                continue
            if len(run) > 4:
                rope = smooth_path([world.at(*p) for p in run], closed=False)
                a.open(0, (3, 7))
                a.line(rope, "#3a0f3f", 6, 0.2)
                a.close()
                a.line(rope, "#8a4a1f", 7)
                a.line(rope, "#fff6e3", 3.6)
                gaps = max(1, round((len(run) - 1) / 4.5))
                for px, py in [run[round(i * (len(run) - 1) / gaps)] for i in range(gaps + 1)]:
                    near(py, 20, lambda: (a.disc(px + 2, 4, 9, "#3a0f3f", 7, 0.25), a.solid(ellipse_path(px, -2, 7.5), "#ffb8cc", edge=2.8, rim=3, outline="#8f2442")))
            run = []


def along(world, step):
    """Points along the road from its start, each with the unit vector across the road."""
    for (p0, p1, p2, p3) in world.curves:
        count = max(1, round(math.dist(p0, p3) / step))
        for i in range(count):
            t = i / count
            u = 1 - t
            x, y = (u**3 * b0 + 3 * u * u * t * b1 + 3 * u * t * t * b2 + t**3 * b3 for b0, b1, b2, b3 in zip(p0, p1, p2, p3))
            dx, dy = (
                3 * u * u * (b1 - b0) + 6 * u * t * (b2 - b1) + 3 * t * t * (b3 - b2)
                for b0, b1, b2, b3 in zip(p0, p1, p2, p3)
            )
            length = math.hypot(dx, dy)
            yield x, y, dy / length, -dx / length


def ground(a, world, *stops):
    a.add(
        '<rect x="%d" width="%d" height="%d" fill="%s"/>' % (-SIDE, 2 * END, world.height, a.down(*[(c, 1 - y / world.height) for c, y in reversed(stops)]))
    )


PIER = World(
    "world-1",
    [
        (-80, 190, 114, 4),
        (72, 400, -114, 4),
        (108, 610, -114, 4),
        (-30, 820, 114, 4),
        (-108, 1045, 114, 4),
        (-58, 1265, 114, 4),
        (80, 1480, -114, 4),
        (108, 1695, -114, 4),
        (-40, 1905, 114, 4),
        (-100, 2120, 114, 4),
        (0, 2325, 0, 100),
        (0, 2610, 0, 0),
    ],
    (0, 2700),
)


def pier():
    world, rng = PIER, random.Random(5)
    beach = [(-470, -80), (-262, 10), (-236, 150), (-268, 310), (-232, 480), (-262, 640), (-210, 780), (-70, 872), (110, 902), (270, 960), (470, 986), (620, 940), (770, 972), (1000, 950), (1000, -80)]
    head = [(-1000, 2030), (-800, 1976), (-640, 2020), (-470, 2030), (-300, 1976), (-150, 2000), (-10, 1968), (130, 1992), (290, 1950), (470, 1990), (640, 1952), (810, 2000), (1000, 1980), (1000, 2960), (-1000, 2960)]
    shape = lambda pts: smooth_path([world.at(*p) for p in pts])

    waves = [(rng.uniform(-END, END), rng.uniform(-20, 2060), rng.uniform(18, 60)) for _ in range(520)]
    deep = [(rng.uniform(-END, END), rng.uniform(700, 2000), rng.uniform(60, 150)) for _ in range(60)]
    grains = [(rng.uniform(-260, END), rng.uniform(0, 980), rng.uniform(1, 2.6)) for _ in range(730)]
    tufts = [(rng.uniform(-END, END), rng.uniform(2020, 2880), rng.choice(("#ffffff", "#ff9dbd", "#fff0a0", None, None, None))) for _ in range(340)]
    toys = [(rng.choice((-1, 1)) * rng.uniform(150, END), rng.uniform(20, 850), rng.choice(("#ff9dbd", "#fff6e3", "#ffb35a", "#b9a0f0"))) for _ in range(58)]

    def land(a, pts, *inner):
        d = shape(pts)
        for width, c, alpha in ((150, "#4fd6d8", 0.45), (96, "#8cf0e2", 0.55), (54, "#c8fff4", 0.7)):
            a.line(d, c, width, alpha)
        a.line(d, WHITE, 26, 0.95)
        a.line(d, "#e8c084", 13)
        a.fill(d, inner[0])
        a.add("<g %s>" % a.clip(d))
        a.line(d, inner[1], 30, 0.7)
        a.close()

    nets = [(rng.uniform(-END, END), rng.uniform(700, 2080), rng.uniform(26, 60)) for _ in range(104)]
    nets += [(rng.uniform(-END, -240), rng.uniform(-20, 900), rng.uniform(20, 54)) for _ in range(80)]
    glints = [(rng.uniform(-END, END), rng.uniform(880, 1990), rng.uniform(2, 5)) for _ in range(150)]
    glints += [(rng.uniform(-END, -330), rng.uniform(0, 880), rng.uniform(2, 5)) for _ in range(40)]
    dunes = [(rng.uniform(-220, END), rng.uniform(20, 930), rng.uniform(70, 150), rng.random() < 0.5) for _ in range(52)]
    reefs = [(-300, 1400, 1.0), (292, 1290, 0.9), (-140, 1750, 0.8), (286, 1660, 1.1), (-306, 960, 0.9)]
    reefs += [(-560, 330, 1.2), (-740, 760, 1.0), (-620, 1190, 1.1), (640, 1420, 1.1), (780, 1750, 1.0), (-760, 1640, 1.0), (520, 1130, 0.9)]

    def net(a, r):
        """Caustics: light patterns of the waves on the ground."""
        d = wave_ring(0, 0, r, r * 0.14, 5, r * 7)
        a.open(0, scale=(1, 0.52))
        a.line(d, "#c8fff4", 3, 0.2)
        a.disc(0, 0, r * 0.7, "#8cf0e2", alpha=0.07)
        a.close()

    def way(a, near):
        # Posts below the pier, only where it is over water.
        for x, y, nx, ny in along(world, 46):
            if 890 < y < 1985:
                for side in (-1, 1):
                    px, py = x + nx * side * 40, y + ny * side * 40
                    near(py, 60, lambda: (a.disc(px + 3, 40, 13, WHITE, 5, 0.6), a.line("M%s 0v38" % num(px), "#6e3a1c", 12), a.line("M%s 0v36" % num(px - 2), "#a8683a", 5)))
        for path in ([(-100, 2120), (-160, 2168), (-212, 2190)], [(-60, 2250), (-110, 2330), (-196, 2338)], [(0, 2480), (-110, 2500), (-222, 2492)], [(-60, 2230), (60, 2140), (206, 2108)], [(0, 2560), (90, 2590), (152, 2572)]):
            d = smooth_path([world.at(*p) for p in path], closed=False)
            a.line(d, "#5cae4c", 34, 0.7)
            a.line(d, "#f6dfa8", 28)
            a.line(d, "#e3bd7e", 5, 0.7, 'stroke-dasharray="1 13"')
        boardwalk(a, world, near)
        rails(a, world, near, 905, 1990)

    def draw(a, near, is_middle):
        ground(a, world, ("#3cc8d8", 0), ("#2cbbe0", 900), ("#1c95d8", 1250), ("#1787d0", 1500), ("#25aee0", 1850), ("#3cc8d8", 2010), ("#3cc8d8", 2880))
        for x, y, r in deep:
            near(y, r, lambda: a.disc(x, 0, r, a.glow(("#0f6fb8", 0, 0.34), ("#0f6fb8", 1, 0)), r * 0.4), x)
        for x, y, r in nets:
            near(y, r, lambda: (a.open(0, (x, 0)), net(a, r), a.close()), x)
        for x, y, s in reefs:
            near(y, 90, lambda: reef(a, x, 0, s, random.Random(x)), x)
        # The pier's shadow on the water, offset because the pier is high.
        if is_middle:
            a.open(0, (34, 62))
            a.line(world.road(), "#0b4a8c", 70, 0.22)
            a.close()
        for x, y, w in waves:
            near(y, 62, lambda: a.line("M%s 0q%s -6 %s 0q%s 6 %s 0" % tuple(num(v) for v in (x, w / 4, w / 2, w / 4, w / 2)), WHITE, 2.4, 0.42), x)
        land(a, beach, a.down("#ffe9b8", "#ffdc9c"), "#f0c684")
        land(a, head, a.down("#8fdc6a", "#7fd262"), "#ffe6ae")
        for x, y, r, is_light in dunes:
            if x > -150:
                near(y, r, lambda: a.disc(x, 0, r, a.glow(("#fff6d8" if is_light else "#eab676", 0, 0.5), ("#fff6d8" if is_light else "#eab676", 1, 0)), r * 0.36), x)
        stripes = ["M%s %sL%s %s" % tuple(num(v) for v in (*world.at(-900, y), *world.at(900, y + 707))) for y in range(1416, 2900, 92)]
        a.add("<g %s>" % a.clip(shape(head)))
        a.line("".join(stripes), "#a6ea7c", 44, 0.4, 'style="stroke-linecap:butt"')
        a.close()
        for x, y, r in glints:
            near(y, r, lambda: a.fill("M%s 0l%s %sl%s %sl%s %sZ" % tuple(num(v) for v in (x - r * 2, r * 2, -r * 0.7, r * 2, r * 0.7, -r * 2, r * 0.7)), WHITE, 0.75), x)
        walk = [(150 - 46 * math.sin(i / 5), 60 + i * 17) for i in range(46)]
        for i, (x, y) in enumerate(walk):
            near(y, 8, lambda: a.disc(x + (5 if i % 2 else -5), 0, 3.2, "#c98a4e", 5, 0.4), x)
        for x, y, r in grains:
            if x > -200 or y < 600:
                near(y, 5, lambda: a.disc(x, 0, r, "#d99a55", alpha=0.4), x)
        for x, y, c in tufts:
            near(y, 20, lambda: flower(a, x, 0, c) if c else tuft(a, x, 0), x)
        for x, y, c in toys:
            if x > -190:
                near(y, 16, lambda: a.solid(star_path(x, 0, 10, 5.5, radius=3.5), c, edge=2, rim=2), x)
        if is_middle:
            way(a, near)
        things = [
            (dune_grass, 292, 20, 1.1),
            (bucket, 236, 150, "#35b8e8"),
            (dune_grass, -214, 176, 0.8),
            (lifeguard, -178, 206, 0.9),
            (dune_grass, 312, 386, 1.2),
            (surfboards, 316, 500, 0.95),
            (dune_grass, 330, 626, 1.1),
            (bucket, -196, 668, "#ffb71f"),
            (beach_bar, 300, 722, 0.92),
            (dune_grass, 200, 842, 0.9),
            (flowerbed, -280, 2084, 96),
            (palm, 320, 2060, 1.0),
            (palm, -330, 2262, 1.0, -1),
            (carousel, -196, 2352, 0.86),
            (flowerbed, 178, 2420, 110),
            (flowerbed, -150, 2560, 90, ("#ff9dbd", "#ffffff", "#ff5f86")),
            (cart, 152, 2580, 0.78, "#35b8e8"),
            (flowerbed, 262, 2590, 84, ("#ffd21f", "#ffffff", "#ff9420")),
            (umbrella, 190, 60, 1.0, "#ff5f86"),
            (palm, -205, 44, 0.95, -1),
            (castle, 178, 196, 0.9),
            (hut, 318, 250, 1.0, "#35b8e8"),
            (hut, 226, 290, 1.05, "#ff7fa8"),
            (umbrella, -196, 420, 0.8, "#35b8e8", "#ffd9e6"),
            (palm, 232, 430, 1.05),
            (umbrella, 206, 452, 0.74, "#ffb71f"),
            (umbrella, -168, 560, 1.05, "#ff9420", "#c9f2ff"),
            (ball, -96, 540),
            (hut, 246, 640, 0.95, "#7ed04b"),
            (palm, -150, 705, 1.0, -1),
            (umbrella, 208, 770, 0.95, "#a44be8", "#fff0a0"),
            (palm, 262, 850, 1.0),
            (lighthouse, 196, 1080, 0.95),
            (islet, -236, 1190, 0.85),
            (islet, -204, 1560, 1.05),
            (rocks, 236, 1470, 30, 1),
            (rocks, -232, 1800, 34, 1),
            (bush, -226, 2040, 30),
            (tent, -222, 2500, 0.74, "#ffb71f"),
            (tent, -212, 2200, 0.95, "#ff5f86"),
            (palm, 252, 2470, 1.0),
            # Beside the road, for wide windows: a bay to the left, a long beach to the right, and a park on the island.
            (islet, -590, 560, 1.15),
            (rocks, -470, 170, 34, -1),
            (rocks, -760, 330, 28, 1),
            (islet, -780, 930, 0.9),
            (rocks, -540, 1420, 36, 1),
            (islet, -660, 1760, 1.2),
            (islet, 610, 1270, 1.1),
            (rocks, 480, 1540, 32, 1),
            (islet, 760, 1620, 0.85),
            (rocks, 560, 1850, 30, -1),
            (palm, 420, 80, 1.1),
            (umbrella, 520, 40, 1.0, "#35b8e8"),
            (dune_grass, 610, 120, 1.1),
            (castle, 680, 70, 0.95),
            (umbrella, 790, 130, 1.05, "#ffb71f"),
            (palm, 842, 240, 1.0, -1),
            (lifeguard, 470, 260, 1.0),
            (ball, 560, 236),
            (umbrella, 650, 300, 0.95, "#a44be8", "#fff0a0"),
            (hut, 560, 470, 1.0, "#ffb71f"),
            (hut, 646, 500, 1.0, "#ff7fa8"),
            (hut, 732, 476, 1.0, "#35b8e8"),
            (dune_grass, 470, 420, 1.2),
            (palm, 440, 600, 1.0),
            (bucket, 800, 400, "#ff5f86"),
            (dune_grass, 830, 560, 1.0),
            (surfboards, 560, 680, 1.0),
            (umbrella, 690, 640, 1.0, "#ff5f86"),
            (palm, 800, 700, 1.1, -1),
            (umbrella, 470, 800, 0.9, "#ff9420", "#c9f2ff"),
            (castle, 610, 850, 0.85),
            (palm, 720, 880, 0.95),
            (dune_grass, 540, 900, 1.0),
            (palm, -440, 2060, 1.0),
            (flowerbed, -560, 2110, 110),
            (tent, -700, 2160, 1.0, "#35b8e8"),
            (palm, -830, 2110, 1.1, -1),
            (bush, -480, 2240, 32),
            (beach_bar, -590, 2330, 1.1),
            (flowerbed, -740, 2400, 120, ("#ff9dbd", "#ffffff", "#ff5f86")),
            (tent, -470, 2510, 0.9, "#a44be8"),
            (palm, -800, 2560, 1.1),
            (cart, -620, 2570, 0.9),
            (tent, 500, 2180, 0.95, "#ff5f86"),
            (flowerbed, 630, 2120, 120),
            (palm, 760, 2080, 1.1),
            (bush, 840, 2230, 34),
            (cart, 620, 2300, 0.95, "#35b8e8"),
            (tent, 760, 2380, 1.0, "#ffb71f"),
            (palm, 460, 2400, 1.05, -1),
            (flowerbed, 560, 2480, 110, ("#ffd21f", "#ffffff", "#ff9420")),
            (palm, 690, 2570, 1.0),
            (bush, 480, 2600, 30),
        ]
        for x, y, nx, ny in along(world, 210):
            if 900 < y < 2300:
                side = 1 if x < 0 else -1
                things.append((lamp, x - side * 46, y + 30))
        place(a, near, things)
        hills(a, near)
        dim_sides(a, world)

    def hills(a, near):
        def hill():
            half = [(900, -60), (760, -120), (600, -96), (450, -14), (330, -26), (220, -88), (120, -98)]
            edge = smooth_path([(-x, y) for x, y in half] + [(0, -140)] + half[::-1], closed=False)
            a.fill(edge + "V-320H-900Z", a.down("#5cc06a", "#4aa866"))
            a.line(edge, "#b6f08a", 9, 0.8)

        near(2700, 400, hill)
        for x, y, r in ((-460, 2740, 36), (-560, 2800, 38), (-680, 2840, 36), (-800, 2790, 38), (470, 2750, 38), (590, 2810, 34), (700, 2850, 38), (820, 2800, 36), (-190, 2730, 34), (180, 2738, 36), (-280, 2690, 38), (280, 2694, 36), (-120, 2800, 34), (130, 2806, 34), (0, 2850, 40), (-240, 2830, 40), (250, 2830, 40)):
            near(y, 90, lambda: bush(a, x, 0, r, "#3fae55"), x)

    world.paint(draw)
    # Little waves run up the beach, along its edge. They are drawn over the painting, so nothing may stand there.
    lapping = [((-254, 66), -92), ((-268, 290), -84), ((-252, 400), -100), ((-276, 590), -84), ((-232, 762), -118), ((80, 902), 184), ((165, 927), 198), ((-330, 2006), -6), ((-216, 1978), 10), ((165, 1976), -14), ((262, 1946), -18)]
    world.template(
        [
            alive("boat", (214, 1420), (92, 94), "bob", (0.5, 0.1)),
            alive("boat", (-216, 1020), (104, 106), "bob", (0.5, 0.1)),
            alive("boat", (-240, 1730), (80, 82), "bob", (0.5, 0.1)),
            alive("wheel-stand", (206, 2120), (150, 235), "", (0.5, 0)),
            alive("wheel", (206, 2322), (230, 230), "turn"),
            alive("gull", (0, 720), (64, 32), "glide"),
            alive("gull", (0, 1330), (80, 40), "glide"),
            alive("gull", (0, 1800), (56, 28), "glide"),
            alive("gull", (0, 260), (60, 30), "glide", speed=0.8),
            alive("crab", (20, 96), (46, 34), "scuttle", (0.5, 0)),
            alive("crab", (-196, 700), (38, 28), "scuttle", (0.5, 0), 0.8),
            *[alive("wavelet", at, (96, 20), "lap", speed=0.7 + i % 4 * 0.1, turn=turn) for i, (at, turn) in enumerate(lapping)],
            alive("ripple", (-190, 1330), (74, 30), "ripple", speed=0.8),
            alive("fish", (-224, 1330), (40, 24), "jump", speed=0.8),
            alive("ripple", (262, 1568), (74, 30), "ripple"),
            alive("fish", (228, 1568), (44, 26), "jump"),
            alive("boat", (-520, 300), (120, 122), "bob", (0.5, 0.1), 0.9),
            alive("ripple", (-640, 150), (74, 30), "ripple", speed=0.7),
            alive("fish", (-674, 150), (44, 28), "jump", speed=0.7),
            alive("boat", (-700, 700), (92, 94), "bob", (0.5, 0.1)),
            alive("crab", (600, 180), (46, 34), "scuttle", (0.5, 0), 0.9),
            alive("crab", (760, 600), (40, 30), "scuttle", (0.5, 0), 0.7),
            alive("boat", (-620, 1560), (110, 112), "bob", (0.5, 0.1), 0.8),
            alive("boat", (520, 1340), (100, 102), "bob", (0.5, 0.1)),
            alive("ripple", (700, 1100), (74, 30), "ripple", speed=0.9),
            alive("fish", (666, 1100), (44, 28), "jump", speed=0.9),
            alive("boat", (700, 1760), (116, 118), "bob", (0.5, 0.1), 0.9),
            alive("backgrounds/cloud-1", (-640, 1330), (240, 110), "drift"),
            alive("backgrounds/cloud-2", (640, 890), (230, 106), "drift", speed=0.8),
            alive("balloon", (590, 2640), (104, 154), "float", speed=0.9),
            alive("balloon", (-680, 2680), (92, 136), "float"),
            alive("balloon", (-230, 2666), (92, 136), "float", speed=0.8),
            alive("butterfly", (150, 2260), (30, 24), "flutter"),
            alive("butterfly", (-120, 2490), (26, 21), "flutter", speed=0.8, colour="#FFE08A"),
        ],
        clouds(world, [(-292, 640, 250, 1), (300, 1180, 230, 2), (-300, 1640, 260, 2), (312, 1960, 210, 1), (-312, 2330, 230, 1), (300, 2760, 250, 2)]),
    )


# Objects of the hills.
def berry_house(a, x, y, s, colour="red", lit=0):
    a.open(0, (x, y), s)
    a.shadow(0, 2, 70, 17, 0.42)
    a.open(0, (-64, -118))
    SHAPES[colour](a)
    a.close()
    a.solid("M-17 2V-26A17 16 0 0 1 17 -26V2Z", "#8a4a2a", edge=4, rim=4, outline="#5a2038")
    a.disc(9, -14, 3, "#ffd21f")
    for wx in (-34, 34):
        a.solid(ellipse_path(wx, -52, 11, 12), "#fff3a0", edge=4, rim=3, outline="#5a2038")
        a.line("M%d -64v24M%d -52h22" % (wx, wx - 11), "#5a2038", 2.5)
        if lit:
            a.disc(wx, -52, 34, a.glow(("#fff3a0", 0, lit), ("#fff3a0", 1, 0)))
    a.close()


def blossom(a, x, y, s, c="#ff9dc4"):
    a.open(0, (x, y), s)
    a.shadow(4, 2, 54, 14, 0.35)
    a.line("M0 2C-2 -20 4 -34 0 -56M0 -30L20 -52M0 -26L-18 -46", "#6e3a3c", 13)
    a.line("M-1 2C-3 -20 3 -34 -1 -56", "#a8684f", 6)
    crown = [(-50, -52), (-66, -70), (-58, -92), (-50, -112), (-26, -120), (-4, -140), (24, -130), (46, -116), (52, -94), (66, -74), (52, -52), (24, -54), (0, -44), (-24, -54)]
    a.solid(smooth_path(crown), c, edge=3.5, rim=10)
    rng = random.Random(x * 7 + y)
    for _ in range(16):
        px, py = rng.uniform(-44, 46), rng.uniform(-112, -56)
        a.disc(px, py, rng.uniform(3.5, 6.5), light(c, 0.7), alpha=0.95)
    a.close()


def mushroom(a, x, y, s, c="#b06be8"):
    a.open(0, (x, y), s)
    a.shadow(2, 2, 30, 8, 0.35)
    a.solid("M-9 2C-13 -16 -9 -30 -8 -36H8C9 -30 13 -16 9 2Z", "#fff3dc", edge=3, rim=4, outline="#8a6a78")
    a.solid("M-34 -30C-34 -62 34 -62 34 -30C20 -22 -20 -22 -34 -30Z", c, edge=3.5, rim=6)
    for px, py, r in ((-15, -42, 6), (8, -48, 7), (20, -35, 4.5), (-2, -32, 4)):
        a.disc(px, py, r, "#fff6e3")
    a.close()


def hay(a, x, y, s):
    a.open(0, (x, y), s)
    a.shadow(2, 2, 42, 11, 0.35)
    a.solid(box_path(-38, -40, 76, 42, 12), "#f3c24a", edge=3.5, rim=6, outline="#a86a1c")
    a.line("M-28 -30H24M-30 -20H28M-26 -10H26", "#c98a24", 2.4, 0.8)
    a.disc(26, -19, 15, "#ffe08a", 19)
    a.line("M26 -32a10 13 0 1 1 -6 22a6 8 0 1 1 7 -15", "#c98a24", 2.4)
    a.close()


def fence(a, x, y, count, s=1):
    a.open(0, (x, y), s)
    for row in (-22, -10):
        a.line("M0 %dH%d" % (row, count * 24), "#8a5a4a", 8)
        a.line("M0 %dH%d" % (row - 1, count * 24), "#fff3dc", 4.5)
    for i in range(count + 1):
        a.solid("M%d 2V-30l6 -7l6 7V2Z" % (i * 24 - 6), "#fff3dc", edge=2.5, rim=3, outline="#8a5a4a")
    a.close()


def mill(a, x, y, s):
    """The windmill without its sails, which are a separate picture because they turn."""
    a.open(0, (x, y), s)
    a.shadow(2, 2, 66, 16, 0.42)
    a.solid("M-46 2L-28 -128H28L46 2Z", "#fff3e6", edge=4, rim=9, outline="#8f3a5c")
    for by in (-34, -88):
        a.line("M%s %dH%s" % (num(-41 + (by == -88) * 7), by, num(41 - (by == -88) * 7)), "#ffb3cd", 9, 0.9)
    a.solid("M-15 2V-24A15 14 0 0 1 15 -24V2Z", "#c8497c", edge=3.5, rim=4)
    a.solid(ellipse_path(0, -64, 10), "#9fe6ff", edge=3.5, rim=3, outline="#8f3a5c")
    a.solid("M-38 -124C-32 -168 32 -168 38 -124C20 -116 -20 -116 -38 -124Z", "#e0447c", edge=4, rim=8)
    a.close()


def berries(a, x, y, s, c):
    a.open(0, (x, y), s)
    a.shadow(0, 4, 46, 12, 0.35)
    for px, py, r in ((-20, -14, 19), (20, -13, 18), (0, -38, 18), (2, -10, 16)):
        a.solid(ellipse_path(px, py, r), c, edge=3, rim=5)
        a.shine(px - r * 0.35, py - r * 0.4, r * 0.28, r * 0.18)
        a.fill(star_path(px + r * 0.2, py - r * 0.3, r * 0.3, r * 0.14, radius=1), dark(c, 0.4), 0.8)
    a.close()


HILLS = World(
    "world-2",
    [
        (90, 190, -114, 4),
        (-62, 400, 114, 4),
        (-112, 610, 114, 4),
        (20, 820, -114, 4),
        (104, 1040, -114, 4),
        (70, 1262, -114, 4),
        (-70, 1480, 114, 4),
        (-110, 1695, 114, 4),
        (30, 1905, -114, 4),
        (104, 2120, -114, 4),
        (0, 2325, 0, 100),
        (0, 2610, 0, 0),
    ],
    (0, 2700),
    shops=[(-190, 1366)],
)


def trail(a, world, near):
    """A dirt road with flat stones, and a round area under every level node."""
    rng = random.Random(9)
    d = world.road() + "L%s %s" % tuple(num(v) for v in world.at(*world.portal))
    for width, c, alpha, size in ((98, "#3a0f3f", 0.16, 73), (86, "#9a5a5a", 1, 68), (78, "#f7dcae", 1, 64)):
        a.line(d, c, width, alpha)
        for x, y in world.nodes()[:-1]:
            near(y, 90, lambda: a.disc(x, 13, size, c, size * 0.73, alpha))
    for x, y, nx, ny in along(world, 19):
        side, size, c = rng.uniform(-28, 28), rng.uniform(7, 12), rng.choice(("#e8bf8c", "#fff0cf", "#e3b184"))
        near(y + ny * side, 20, lambda: a.disc(x + nx * side, 0, size, c, size * 0.66))
    for x, y in world.nodes()[:-1]:
        for i in range(16):
            t = i * math.tau / 16
            near(y, 90, lambda: a.disc(x + 54 * math.cos(t), 13 + 39 * math.sin(t), 8, "#e8bf8c" if i % 2 else "#fff0cf", 5.5))


def bridge(a, world, low, high):
    """A bridge of planks over the river between two y positions."""
    part = [p for p in along(world, 13) if low < p[1] < high]
    for x, y, nx, ny in part:
        (x0, y0), (x1, y1) = world.at(x - nx * 52, y - ny * 52), world.at(x + nx * 52, y + ny * 52)
        a.line("M%s %sL%s %s" % tuple(num(v) for v in (x0, y0, x1, y1)), "#7a4226", 15)
        a.line("M%s %sL%s %s" % tuple(num(v) for v in (x0, y0 - 1, x1, y1 - 1)), "#e8ab66", 10.5)
    for side in (-1, 1):
        rail = [world.at(x + nx * side * 50, y + ny * side * 50 + 17) for x, y, nx, ny in part]
        for px, py in rail[::3] + rail[-1:]:
            a.line("M%s %sv19" % (num(px), num(py)), "#7a4226", 9)
        a.line(smooth_path(rail, closed=False), "#7a4226", 12)
        a.line(smooth_path(rail, closed=False), "#ffd9a0", 6.5)


def hills():
    world = HILLS
    # The colours and plants of the hills, from front to back.
    tones = ("#9fd84e", "#84cc54", "#b4dc5c", "#8fcf6a", "#f0a8c0", "#b3d96c", "#d9a0dc", "#a5cf7c", "#b58fe0", "#9fa8e4", "#8d86d8", "#7b6cc8")
    crops = ("", "strawberry", "flowers", "", "rows", "flowers", "rows", "", "rows", "flowers", "", "flowers")
    count = len(tones)

    def crest(k, x):
        return (k + 1) * 222 + 38 * math.sin(x / 170 + k * 2.3) + 16 * math.sin(x / 67 + k)

    def line(k, drop=0):
        return [world.at(x, crest(k, x) - drop) for x in range(-920, 921, 40)]

    def ridge(a, k):
        c, top = tones[k], world.height
        pts = line(k)
        # Each hill casts a soft shadow on the one behind it.
        for width in (46, 26, 12):
            a.line(smooth_path(pts, closed=False), dark(tones[min(k + 1, count - 1)], 0.6), width, 0.1)
        d = smooth_path(pts, closed=False) + "V%sH%dZ" % (num(top - k * 222 + 260), -SIDE - 60)
        high = top - (k + 1) * 222 - 60
        a.fill(d, a.down((light(c, 0.32), 0), (c, 0.3), (dark(c, 0.22), 1)))
        a.add("<g %s>" % a.clip(d))
        if crops[k] == "rows":
            for i in range(-25, 26):
                x0, x1 = W / 2 + i * 36, W / 2 + i * 66
                a.line("M%s %sQ%s %s %s %s" % tuple(num(v) for v in (x0, high - 10, x0 + i * 3, high + 120, x1, high + 360)), dark(c, 0.2), 15, 0.6)
                a.line("M%s %sQ%s %s %s %s" % tuple(num(v) for v in (x0, high - 14, x0 + i * 3, high + 116, x1, high + 356)), light(c, 0.35), 8, 0.8, 'stroke-dasharray="1 11"')
        a.line(smooth_path(line(k, 5), closed=False), light(c, 0.75), 7, 0.75)
        a.close()

    def draw(a, near, is_middle):
        top, rng = world.height, random.Random(21)
        a.add('<rect x="%d" width="%d" height="%d" fill="%s"/>' % (-SIDE, 2 * END, top, a.down(("#35306e", 0), ("#7b56b8", 0.04), ("#ff9db0", 0.085), ("#ffd9a0", 0.12), "#ffd9a0")))
        for _ in range(100):
            x, y, size = rng.uniform(-END, END), rng.uniform(2740, 2876), rng.uniform(0.9, 2.2)
            near(y, 6, lambda: a.disc(x, 0, size, WHITE, alpha=0.9), x)
        near(2838, 60, lambda: (a.disc(24, 0, 60, a.glow(("#fff6d8", 0, 0.7), ("#fff6d8", 1, 0))), a.disc(24, 0, 21, "#fff6d8"), a.disc(33, -5, 18, "#4a3a88")))
        near(2660, 400, lambda: [cone_mountain(a, *peak) for peak in ((-780, 10, 190, 170, "#bfe8dc", 0.35), (-560, 0, 170, 150, "#ffe9b8", 0.3), (560, 10, 170, 146, "#ffc4dc", 0.35), (800, 0, 200, 190, "#ffe9b8", 0.3), (-660, 0, 130, 110, "#ff9dc4", 0.16), (690, 10, 130, 118, "#bfe8dc", 0.16), (-300, 10, 170, 196, "#ffc4dc", 0.3), (318, 0, 180, 210, "#bfe8dc", 0.3), (-140, 0, 120, 126, "#ffe9b8", 0.12), (176, 10, 136, 136, "#ff9dc4", 0.12))])
        for k in reversed(range(count)):
            c = tones[k]
            if near((k + 0.5) * 222, 320):
                ridge(a, k)
            for _ in range(58 if crops[k] == "flowers" else 20):
                x = rng.uniform(-END, END)
                y = crest(k, x) - rng.uniform(26, 190)
                petal = rng.choice(("#ffffff", "#ffd0e4", "#fff0a0"))
                near(y, 20, lambda: flower(a, x, 0, petal, 4.5) if crops[k] == "flowers" else tuft(a, x, 0, dark(c, 0.35)), x)
            if crops[k] == "strawberry":
                for row in range(4):
                    for x in range(-900, 900, 60):
                        y = crest(k, x) - 36 - row * 44
                        near(y, 40, lambda: patch(a, x + row % 2 * 30, 0), x)
        jam(a, near)
        if is_middle:
            trail(a, world, near)
            bridge(a, world, 1108, 1222)
        things = [
            (picnic, 210, 130, 0.9),
            (hives, -286, 236, 0.9),
            (blossom, 318, 810, 1.1),
            (blossom, -318, 1010, 1.1),
            (berries, 206, 1330, 0.8, "#ff5f86"),
            (hives, -262, 1566, 0.8),
            (blossom, 322, 1530, 1.2, "#e0a8f0"),
            (blossom, -320, 2060, 1.2, "#b58cf0"),
            (blossom, 316, 2300, 1.2, "#a48cf0"),
            (fir, 318, 2600, 1.2, False),
            (fir, -322, 2590, 1.3, False),
            (berry_house, -196, 40, 1.0),
            (fence, -330, 70, 4),
            (blossom, 236, 150, 1.0),
            (mushroom, -210, 250, 0.9, "#ff5f86"),
            (hay, 196, 300, 0.95),
            (hay, 252, 330, 0.8),
            (berry_house, -214, 420, 0.8),
            (mill, 192, 590, 1.05),
            (blossom, -236, 690, 0.95),
            (berries, 150, 420, 0.7, "#ff4f6e"),
            (fence, 190, 850, 6),
            (berry_house, -216, 900, 1.05),
            (mushroom, -140, 930, 0.8),
            (blossom, 240, 1050, 0.9, "#d9a0f0"),
            (berries, -206, 1090, 1.0, "#6f7cf0"),
            (hay, 196, 1590, 0.9),
            (blossom, 246, 1600, 1.1, "#d9a0f0"),
            (mushroom, -238, 1640, 1.0, "#ff7fa8"),
            (berry_house, 206, 1800, 1.0, "prp", 0.5),
            (blossom, -224, 1850, 1.0, "#c48cf0"),
            (berries, -218, 2010, 1.0, "#6f5ce0"),
            (mushroom, 226, 2080, 1.2, "#5cc8e8"),
            (blossom, -206, 2250, 1.15, "#b58cf0"),
            (berry_house, 204, 2330, 0.85, "prp", 0.8),
            (mushroom, -196, 2450, 1.3, "#ff7fd0"),
            (mushroom, -236, 2470, 0.9, "#5cc8e8"),
            (blossom, 214, 2500, 1.0, "#a48cf0"),
            (fir, -250, 2640, 1.0, False),
            (fir, 246, 2650, 1.1, False),
            (fir, -200, 2620, 0.8, False),
            # Beside the road, for wide windows.
            (blossom, -450, 60, 1.1),
            (hives, -560, 130, 1.0),
            (berry_house, -700, 80, 1.1),
            (fence, -640, 40, 5),
            (mushroom, -820, 150, 1.1),
            (blossom, 480, 110, 1.15),
            (picnic, 620, 60, 1.0),
            (berries, 720, 190, 1.0, "#6f7cf0"),
            (blossom, 820, 90, 1.0),
            (hay, -500, 330, 1.0),
            (hay, -580, 300, 0.85),
            (mushroom, -730, 380, 1.0, "#ff5f86"),
            (berry_house, 560, 360, 1.0),
            (hay, 760, 330, 1.0),
            (blossom, -830, 520, 1.15),
            (mill, -600, 560, 1.05),
            (blossom, 470, 540, 1.0),
            (berries, 640, 600, 0.9, "#ff4f6e"),
            (blossom, 800, 560, 1.2),
            (fence, -520, 800, 6),
            (berry_house, -720, 780, 0.95),
            (hives, 500, 810, 1.0),
            (blossom, 690, 780, 1.1, "#d9a0f0"),
            (mushroom, 820, 860, 1.2, "#ff5f86"),
            (blossom, -470, 980, 1.05, "#d9a0f0"),
            (berries, -620, 1010, 1.1, "#6f7cf0"),
            (berry_house, 580, 990, 1.0),
            (blossom, 820, 1040, 1.0),
            (blossom, -820, 1300, 1.1, "#e0a8f0"),
            (hay, -660, 1290, 0.95),
            (berries, 520, 1320, 0.9, "#ff5f86"),
            (blossom, 720, 1330, 1.2, "#e0a8f0"),
            (mill, -560, 1520, 1.0),
            (mushroom, -740, 1500, 1.1),
            (hives, 600, 1540, 0.95),
            (hay, 780, 1510, 1.0),
            (blossom, -460, 1760, 1.15, "#c48cf0"),
            (berry_house, -690, 1780, 1.05, "prp", 0.5),
            (mushroom, 500, 1740, 1.0, "#ff7fa8"),
            (blossom, 660, 1800, 1.1, "#c48cf0"),
            (berries, 820, 1770, 1.0, "#6f5ce0"),
            (berries, -560, 2010, 1.0, "#6f5ce0"),
            (blossom, -780, 2050, 1.2, "#b58cf0"),
            (berry_house, 560, 2030, 0.95, "prp", 0.7),
            (blossom, 760, 2060, 1.1, "#b58cf0"),
            (mushroom, -480, 2270, 1.2, "#5cc8e8"),
            (blossom, -660, 2280, 1.15, "#a48cf0"),
            (mushroom, -830, 2240, 1.0, "#ff7fd0"),
            (blossom, 500, 2290, 1.0, "#a48cf0"),
            (mushroom, 690, 2260, 1.3, "#5cc8e8"),
            (berry_house, 820, 2300, 0.85, "prp", 0.8),
            (fir, -450, 2560, 1.2, False),
            (fir, -530, 2600, 1.0, False),
            (mushroom, -650, 2480, 1.2, "#ff7fd0"),
            (fir, -760, 2590, 1.3, False),
            (fir, -840, 2560, 1.0, False),
            (fir, 440, 2570, 1.1, False),
            (fir, 560, 2600, 1.3, False),
            (blossom, 680, 2490, 1.0, "#a48cf0"),
            (fir, 790, 2580, 1.1, False),
            (fir, 850, 2610, 0.9, False),
        ]
        # Lanterns along the road, brighter towards its end, where it is evening.
        for i, (x, y, nx, ny) in enumerate(along(world, 236)):
            if 1080 < y < 1250 or y > 2620:
                continue
            side = -1 if x < 0 else 1
            c = "#ff5f86" if y < 1600 else "#5cc8e8"
            at, foot = x - 8 + nx * side * 60, y + ny * side * 60
            things.append((lantern, at, foot, 0.15 + 0.75 * y / top, c))
        place(a, near, things)
        dim_sides(a, world)

    def patch(a, x, y):
        for dx, dy in ((-9, -3), (0, -8), (9, -3)):
            a.disc(x + dx, y + dy, 8, "#3f9a45", 6)
        a.disc(x - 1, y - 9, 7, "#6cca5a", 4)
        for dx, dy in ((-8, 2), (7, 3)):
            a.solid("M%d %dq5 -4 10 0q0 7 -5 11q-5 -4 -5 -11Z" % (x + dx - 5, y + dy - 2), "#ff3f5f", edge=1.4, rim=1.5)

    flow = [(-920, 1150), (-780, 1196), (-600, 1150), (-420, 1180), (-260, 1150), (-110, 1190), (60, 1152), (200, 1172), (300, 1135), (420, 1160), (560, 1204), (740, 1160), (920, 1190)]

    def jam(a, near):
        d = smooth_path([world.at(*p) for p in flow], closed=False)
        for width, c in ((92, "#8f3a5c"), (84, "#ffc9a8"), (70, "#b3124f"), (60, "#e0286a")):
            a.line(d, c, width)
        a.open(0, (0, -14))
        a.line(d, "#ff7fa8", 10, 0.85, 'stroke-dasharray="70 46 24 60"')
        a.line(d, WHITE, 3.5, 0.9, 'stroke-dasharray="40 140 16 90"')
        a.close()
        a.open(0, (0, 15))
        a.line(d, "#ff5f92", 6, 0.8, 'stroke-dasharray="30 90 54 70"')
        a.close()

    world.paint(draw)
    world.template(
        [
            alive("sails", (192, 748), (180, 180), "turn"),
            alive("sheep", (222, 40), (66, 56), "hop", (0.5, 0)),
            alive("sheep", (232, 912), (72, 61), "hop", (0.5, 0)),
            alive("sheep", (170, 1500), (78, 66), "hop", (0.5, 0)),
            alive("balloon", (214, 1400), (100, 148), "float"),
            alive("sails", (-600, 718), (180, 180), "turn"),
            alive("sheep", (-390, 244), (72, 61), "hop", (0.5, 0)),
            alive("sheep", (640, 470), (70, 59), "hop", (0.5, 0), 0.9),
            alive("balloon", (660, 300), (100, 148), "float", speed=0.9),
            alive("backgrounds/cloud-1", (-700, 420), (240, 110), "drift"),
            alive("sails", (-560, 1670), (171, 171), "turn", speed=0.9),
            alive("sheep", (640, 1440), (76, 64), "hop", (0.5, 0), 0.8),
            alive("balloon", (-640, 1160), (92, 136), "float"),
            alive("backgrounds/cloud-2", (740, 1130), (230, 106), "drift", speed=0.8),
            alive("balloon", (640, 2160), (92, 136), "float", speed=0.8),
            *[alive("effects/soft-dot", at, (26, 26), "firefly", speed=0.6 + i % 4 * 0.15, colour="#FFF3A0") for i, at in enumerate(((-560, 1960), (-700, 2160), (-480, 2400), (-780, 2420), (480, 2140), (720, 2180), (600, 2440), (800, 2460)))],
            alive("balloon", (-216, 2160), (84, 124), "float"),
            smoke(-166, 150),
            smoke(-190, 510, 0.8),
            smoke(-184, 1010, 0.9),
            smoke(236, 1912, 0.8, "#E8D8FFB0"),
            smoke(228, 2424, 0.9, "#D8C8FFB0"),
            *[alive("butterfly", at, (30, 24), "flutter", speed=0.7 + i * 0.1, colour=c) for i, (at, c) in enumerate((((150, 330), "#FFFFFF"), ((-150, 560), "#FFE08A"), ((170, 900), "#BFE8FF"), ((150, 1330), "#FFC4E0"), ((110, 1700), "#E8D0FF")))],
            *[alive("effects/soft-dot", at, (26, 26), "firefly", speed=0.6 + i % 4 * 0.15, colour="#FFF3A0") for i, at in enumerate(((-150, 1860), (160, 1990), (-190, 2100), (200, 2200), (-60, 2250), (130, 2380), (-170, 2420), (60, 2480), (210, 2560), (-210, 2540)))],
            *[alive("effects/twinkle", at, (size, size), "twinkle", speed=0.6 + i % 5 * 0.12) for i, (at, size) in enumerate((((-300, 2840), 16), ((-90, 2862), 20), ((40, 2836), 14), ((110, 2866), 18), ((210, 2826), 20), ((320, 2858), 16)))],
        ],
        clouds(world, [(300, 250, 230, 1), (-306, 860, 250, 2), (310, 1250, 220, 2), (-312, 1690, 230, 1)]),
    )


def plain():
    """The map of worlds without a painting: a repeating section of open snow with ten nodes."""
    height, places, rng = 1200, [(-150 if i % 2 else -30, -496 + i * 116) for i in range(10)], random.Random(2)
    drifts = [(rng.uniform(-END, END), rng.uniform(60, height - 60), rng.uniform(40, 130), rng.choice((WHITE, "#bfdcf5"))) for _ in range(110)]
    flakes = [(rng.uniform(-END, END), rng.uniform(10, height - 10), rng.uniform(1.5, 4)) for _ in range(270)]
    firs = [(180, 260, 1.0), (260, 560, 1.15), (210, 1130, 0.95), (270, 1040, 1.1), (-270, 420, 0.85), (-290, 900, 1.0)]
    firs += [(side * x, y, 0.9 + x % 7 * 0.06) for side in (-1, 1) for x, y in ((430, 300), (520, 720), (610, 200), (690, 520), (790, 980), (470, 1080), (830, 340), (620, 900))]
    for part, left, width in (("", -W // 2, W), ("-left", -END, SIDE), ("-right", W // 2, SIDE)):
        a = Art((width, height))
        a.open(0, (-left, 0))
        a.add('<rect x="%d" width="%d" height="%d" fill="%s"/>' % (-END, 2 * END, height, a.down("#e6f4ff", ("#d3e9fb", 0.5), "#e6f4ff")))
        for x, y, r, c in drifts:
            a.disc(x, y, r, c, r * 0.3, 0.4)
        for x, y, r in flakes:
            a.disc(x, y, r, WHITE, alpha=0.9)
        if not part:
            way = [(x, height / 2 - y) for x, y in [(-30, -768), (-150, -652)] + places + [(-30, 704), (-150, 820)]]
            a.line(smooth_path(way, closed=False), "#9cc4e6", 34, 0.8)
            a.line(smooth_path(way, closed=False), "#f7fcff", 26)
        for x, y, s in sorted(firs, key=lambda f: f[1]):
            fir(a, x, y, s)
        a.close()
        a.save("%smap/plain%s" % (part and "sides/", part))
    save_template("plain-sides", sides("map/plain", height=height))

    node = lambda i, x, y: {
        "Name": "Node%d" % (i + 1),
        "Rect": {"Position": [x, y], "Size": [0, 0]},
        "Children": [{"Name": "Friends", "Rect": {"Position": [-62, 34], "Size": [0, 0]}}],
    }
    section = {
        "Name": "Section",
        "Rect": {"Size": [W, height]},
        "Components": {
            "Image": {"Sprite": "map/plain", "TakesTouches": False},
            "SideScenery": {"Sides": "map/plain-sides"},
            "LayoutSize": {"Width": W, "Height": height},
            "WorldSectionView": {
                "NodePlacementTransforms": ["Nodes/Node%d" % (i + 1) for i in range(10)],
                "NodeContainer": "Nodes",
                "OptionalComingSoonSign": "ComingSoon",
            },
        },
        "Children": [
            {"Use": "map/coming-soon", "Active": False, "Rect": {"Position": [146, -222]}},
            {"Name": "Nodes", "Rect": {"Size": [W, height]}, "Children": [node(i, *p) for i, p in enumerate(places)]},
        ]
        + [
            dict(alive("effects/soft-dot", (rng.randint(-360, 360), -500 + i * 56), [rng.randint(11, 22)] * 2, "snow", speed=round(rng.uniform(0.6, 1.5), 2)), Name="Flake%d" % (i + 1))
            for i in range(18)
        ],
    }
    save_template("plain-section", section)


def fir(a, x, y, s, snow=True):
    a.open(0, (x, y), s)
    a.shadow(3, 2, 44, 11, 0.28)
    a.line("M0 0V-18", "#8a5228", 11)
    for i, (w, top) in enumerate(((40, -64), (32, -92), (23, -118))):
        low = -12 - i * 30
        d = round_path([(-w, low), (0, top), (w, low), (0, low + 7)], 6)
        a.solid(d, ("#3c9a78", "#47a985", "#55ba93")[i], edge=3, rim=5)
        if snow:
            a.fill(round_path([(-w * 0.5, (low + top) / 2 + 4), (0, top + 2), (w * 0.5, (low + top) / 2 + 4), (w * 0.2, (low + top) / 2), (0, (low + top) / 2 + 9), (-w * 0.22, (low + top) / 2)], 3), WHITE, 0.95)
    a.close()


def moving():
    def save(name, size, draw):
        a = Art(size, (size[0] * 2, size[1] * 2))
        draw(a)
        a.save("map/" + name)

    def wheel(a):
        for r, c, width in ((186, "#8f2442", 17), (186, "#fff6e3", 10), (120, "#8f2442", 11), (120, "#ffd9e6", 6)):
            a.line(ellipse_path(230, 230, r), c, width)
        for i in range(8):
            t = i * math.tau / 8
            x, y = math.cos(t), math.sin(t)
            spoke = "M230 230L%s %s" % (num(230 + 186 * x), num(230 + 186 * y))
            a.line(spoke, "#8f2442", 11)
            a.line(spoke, "#fff6e3", 5.5)
            for at in (0.33, 0.67):
                t2 = (i + at) * math.tau / 8
                a.disc(230 + 186 * math.cos(t2), 230 + 186 * math.sin(t2), 7, "#ffe36a")
        for i in range(8):
            t = i * math.tau / 8
            a.solid(ellipse_path(230 + 186 * math.cos(t), 230 + 186 * math.sin(t), 29), list(PIECES.values())[i % 6], edge=6, rim=9)
        a.solid(star_path(230, 230, 44, 24, radius=7), "#ffd21f", edge=6, rim=8)

    def stand(a):
        for x in (40, 260):
            a.line("M150 60L%d 440" % x, "#8f2442", 26)
            a.line("M150 60L%d 440" % x, "#ff9dbd", 15)
        a.solid(box_path(6, 420, 288, 44, 14), "#ffd28a", edge=6, rim=8)

    def boat(a):
        a.disc(120, 226, 112, WHITE, 14, 0.6)
        a.line("M116 24V190", "#7a4226", 11)
        a.solid("M126 30C176 70 206 120 212 168H126Z", "#fffaf0", edge=6, rim=8, outline="#8f2442", inside=lambda: a.fill("M120 96H230V130H120Z", "#ff5f86"))
        a.solid("M104 52C76 84 50 124 42 168H104Z", "#ffd21f", edge=6, rim=8)
        a.solid("M16 180H226C218 216 196 232 168 232H72C44 232 24 216 16 180Z", "#f2455c", edge=6, rim=9)
        a.line("M28 196H214", "#fff6e3", 7)

    def gull(a):
        a.solid("M8 44C30 8 62 10 80 40C98 10 130 8 152 44C128 34 106 40 92 62C86 70 74 70 68 62C54 40 32 34 8 44Z", "#ffffff", edge=5, rim=5, outline="#5a6c9a")
        a.fill("M8 44C20 26 32 20 44 20C34 26 26 34 22 41Z", "#5a6c9a")
        a.fill("M152 44C140 26 128 20 116 20C126 26 134 34 138 41Z", "#5a6c9a")
        a.solid(round_path([(74, 60), (86, 60), (80, 76)], 2), "#ff9420", edge=3, rim=0)

    def sails(a):
        for i in range(4):
            a.open(i * 90 + 14, (180, 180))
            a.line("M0 0V-168", "#7a4226", 11)
            a.solid(box_path(4, -166, 44, 118, 7), "#fffaf0", edge=5, rim=5, outline="#8f3a5c", inside=lambda: [a.fill("M0 %dh60v15H0Z" % y, "#ff9dbd") for y in (-158, -126, -94, -62)])
            a.close()
        a.solid(ellipse_path(180, 180, 19), "#ffd21f", edge=6, rim=6)

    def balloon(a):
        for x in (76, 124):
            a.line("M%d 190L%d 250" % (x - (x > 100) * -10 - (x < 100) * 10, x), "#7a4226", 4)
        a.solid(box_path(70, 246, 60, 44, 10), "#d9944a", edge=5, rim=6)
        a.line("M74 262H126M74 276H126", "#8a4a1f", 3, 0.6)
        d = "M100 8C160 8 192 50 192 100C192 146 150 180 132 206H68C50 180 8 146 8 100C8 50 40 8 100 8Z"

        def stripes():
            a.fill("M100 0C60 40 56 150 80 212H120C144 150 140 40 100 0Z", "#fffaf0")
            a.fill("M100 0C84 40 84 150 94 212H106C116 150 116 40 100 0Z", "#ff5f86")
            a.fill("M0 0V220H66C34 160 30 60 78 0Z", "#ffb71f")
            a.fill("M200 0V220H134C166 160 170 60 122 0Z", "#ffb71f")

        a.solid(d, "#ff5f86", edge=6, rim=13, inside=stripes, outline="#8f2442")

    def sheep(a):
        a.shadow(90, 138, 74, 13, 0.35)
        for x in (58, 76, 104, 122):
            a.line("M%d 110V136" % x, "#4a3560", 10)
        wool = [(92 + 36 * math.cos(i * math.tau / 9), 78 + 28 * math.sin(i * math.tau / 9)) for i in range(9)]
        for grow, c in ((5, "#a08ab0"), (0, a.down("#fffdf8", "#e9def0"))):
            for x, y in wool:
                a.disc(x, y, 20 + grow, c)
        a.disc(92, 78, 36, "#fffdf8", 28)
        a.solid(ellipse_path(44, 64, 24, 27), "#5a4270", edge=5, rim=5)
        a.disc(37, 60, 6, WHITE)
        a.disc(36, 61, 3.4, "#2a1638")
        a.solid(ellipse_path(66, 50, 13, 8), "#5a4270", edge=4, rim=3)
        a.disc(46, 40, 13, "#fffaf4")

    def crab(a):
        for side in (-1, 1):
            for i in range(3):
                a.line("M%s 46q%s -8 %s %s" % (num(46 + side * 18), num(side * 12), num(side * 22), num(8 + i * 3 - 4)), "#b3253f", 5)
            a.line("M%s 34L%s 18" % (num(46 + side * 20), num(46 + side * 32)), "#b3253f", 6)
            a.solid("M%s 18a10 10 0 1 1 %s -8l%s 6Z" % (num(46 + side * 34), num(side * 6), num(-side * 8)), "#ff5f5f", edge=2.6, rim=3)
            a.line("M%s 30V18" % num(46 + side * 8), "#b3253f", 4)
            a.disc(46 + side * 8, 15, 6.5, WHITE)
            a.disc(46 + side * 7, 15, 3.2, "#2a1638")
        a.solid("M22 42C22 22 70 22 70 42C70 60 22 60 22 42Z", "#ff5f5f", edge=3.4, rim=6)
        a.line("M39 46q7 7 14 0", "#8f1f38", 3)

    def fish(a):
        a.solid("M18 26C30 4 62 6 74 26C62 46 30 48 18 26Z", "#ff9420", edge=3.2, rim=6, inside=lambda: (a.fill("M38 0h10v52h-10Z", "#fffaf0"), a.fill("M56 0h6v52h-6Z", "#fffaf0")))
        a.solid("M22 26L4 10C10 22 10 30 4 42Z", "#ff9420", edge=3.2, rim=3)
        a.disc(64, 22, 4.6, WHITE)
        a.disc(65, 22, 2.6, "#2a1638")

    def ripple(a):
        for rx, alpha in ((68, 0.9), (44, 0.7)):
            a.line(ellipse_path(74, 30, rx, rx * 0.36), WHITE, 4, alpha)

    def wavelet(a):
        a.line("M10 30C40 8 66 30 96 16C126 4 150 24 182 12", WHITE, 9, 0.95)
        a.line("M24 36C50 22 74 36 100 26C126 16 148 32 170 24", "#c8fff4", 5, 0.8)

    def butterfly(a):
        for side in (-1, 1):
            a.open(0, (30, 0), (side, 1))
            a.solid("M2 22C6 2 28 -2 27 12C27 22 12 26 2 24Z", "#ffffff", edge=2.4, rim=3, outline="#7a5a9a")
            a.solid("M2 25C12 24 24 28 20 37C15 46 4 38 2 28Z", "#f0e4ff", edge=2.4, rim=3, outline="#7a5a9a")
            a.disc(18, 11, 3.4, "#c9a8e8")
            a.close()
        a.line("M30 16V36", "#4a3560", 4.4)

    save("crab", (46, 34), crab)
    save("fish", (40, 26), fish)
    save("ripple", (74, 30), ripple)
    save("wavelet", (96, 24), wavelet)
    save("butterfly", (30, 24), butterfly)
    save("wheel", (230, 230), wheel)
    save("wheel-stand", (150, 235), stand)
    save("boat", (120, 122), boat)
    save("gull", (80, 40), gull)
    save("sails", (180, 180), sails)
    save("balloon", (100, 148), balloon)
    save("sheep", (90, 76), sheep)


def write():
    moving()
    pier()
    hills()
    plain()
