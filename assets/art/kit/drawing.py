"""What the scripts that draw pictures share. Unless told otherwise, things have their centre at 0 0."""

from math import cos, radians, sin

SHADE = "#080302"  # of every shadow
BRONZE = "#3F240C"  # the dark edge of brass
NIGHT = "#1E0F07"  # and of wood


def picture(width, height, body, box=None, density=2):
    """An SVG of that size on the screen; box is its "left top width height"."""
    box = box or f"{-width / 2:g} {-height / 2:g} {width:g} {height:g}"
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width:g}" height="{height:g}" viewBox="{box}" '
            f'data-density="{density:g}">{body}</svg>')


def gradient(name, colours, direction='x1=".15" y1=".15" x2=".85" y2=".85"'):
    """Evenly spaced colours, by default from the top left to the bottom right."""
    stops = "".join(f'<stop offset="{i / (len(colours) - 1):.3g}" stop-color="{colour}"/>'
                    for i, colour in enumerate(colours))
    return f'<linearGradient id="{name}" {direction}>{stops}</linearGradient>'


def use(name, x, y, width, height=None):
    """A symbol of the kit with its centre at x y."""
    height = height or width
    return (f'<use href="#{name}" x="{x - width / 2:g}" y="{y - height / 2:g}" '
            f'width="{width:g}" height="{height:g}"/>')


def shape(path, fill, edge="none", width=2.5, extra=""):
    return f'<path d="{path}" fill="{fill}" stroke="{edge}" stroke-width="{width:g}" stroke-linejoin="round" {extra}/>'


def line(path, colour, width, extra=""):
    return (f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{width:g}" stroke-linecap="round" '
            f'stroke-linejoin="round" {extra}/>')


def disc(radius, fill, x=0, y=0, extra=""):
    return f'<circle cx="{x:g}" cy="{y:g}" r="{radius:g}" fill="{fill}" {extra}/>'


def hoop(radius, colour, width, extra=""):
    return f'<circle r="{radius:g}" fill="none" stroke="{colour}" stroke-width="{width:g}" {extra}/>'


def plate(x, y, width, height, corner, fill, edge="none", thick=2.5, extra=""):
    """A rectangle with round corners, told by its top left corner."""
    return (f'<rect x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}" rx="{corner:g}" fill="{fill}" '
            f'stroke="{edge}" stroke-width="{thick:g}" {extra}/>')


def moved(body, x=0, y=0, turn=0, scale=1):
    return f'<g transform="translate({x:g} {y:g}) rotate({turn:g}) scale({scale:g})">{body}</g>'


def mirrored(body):
    """On both sides."""
    return f'{body}<g transform="scale(-1 1)">{body}</g>'


def shadow(body, soft=6, strength=.6):
    """A shape in SHADE, blurred by one of the kit's filters: 2, 6 or 14."""
    return f'<g opacity="{strength}" filter="url(#soft-{soft})">{body}</g>'


def polar(radius, degrees):
    """A point on a circle; 0 degrees is up, and it goes clockwise."""
    return radius * sin(radians(degrees)), -radius * cos(radians(degrees))


def around(count, body, start=0):
    """Drawn upright and repeated in a circle."""
    return "".join(moved(body, turn=start + i * 360 / count) for i in range(count))


def closed(points):
    return "M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in points) + "Z"


def polygon(corners, radius, start=0):
    return closed(polar(radius, start + i * 360 / corners) for i in range(corners))


def star(points, outer, inner):
    return closed(polar(inner if i % 2 else outer, i * 180 / points) for i in range(2 * points))
