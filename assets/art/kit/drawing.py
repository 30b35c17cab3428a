"""What the scripts that draw pictures share."""

from math import cos, radians, sin


def picture(width, height, body, box=None, density=2):
    """An SVG of that size on the screen; box is its "left top width height", by default centred on 0 0."""
    box = box or f"{-width / 2:g} {-height / 2:g} {width:g} {height:g}"
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width:g}" height="{height:g}" viewBox="{box}" '
            f'data-density="{density:g}">{body}</svg>')


def gradient(name, colours, direction='x1=".15" y1=".15" x2=".85" y2=".85"'):
    """Evenly spaced colours, by default from the top left to the bottom right."""
    stops = "".join(f'<stop offset="{i / (len(colours) - 1):.3g}" stop-color="{colour}"/>'
                    for i, colour in enumerate(colours))
    return f'<linearGradient id="{name}" {direction}>{stops}</linearGradient>'


def use(name, x, y, width, height=None, extra=""):
    """A symbol of the kit with its centre at x y."""
    height = height or width
    return (f'<use href="#{name}" x="{x - width / 2:g}" y="{y - height / 2:g}" '
            f'width="{width:g}" height="{height:g}" {extra}/>')


def polar(radius, degrees):
    """A point on a circle around 0 0; 0 degrees is up, and it goes clockwise."""
    return radius * sin(radians(degrees)), -radius * cos(radians(degrees))


def around(count, shape, start=0):
    """The shape, drawn upright, repeated around 0 0."""
    return "".join(f'<g transform="rotate({start + i * 360 / count:g})">{shape}</g>' for i in range(count))


def polygon(corners, radius, start=0):
    """Path of a regular polygon around 0 0."""
    points = (polar(radius, start + i * 360 / corners) for i in range(corners))
    return "M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in points) + "Z"


def star(points, outer, inner, start=0):
    corners = (polar(inner if i % 2 else outer, start + i * 180 / points) for i in range(2 * points))
    return "M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in corners) + "Z"
