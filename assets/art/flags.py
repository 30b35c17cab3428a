"""Flags of 32 countries by their code, all in one cut: 46 x 32, softened colours, a pale edge."""

RED, GREEN, BLUE, YELLOW = "#C8323A", "#1B8A4B", "#1F63A8", "#FFCD3C"
WHITE, BLACK, NAVY, SKY, ORANGE, WINE = "#F7F3E8", "#2B2624", "#22386E", "#78B4DE", "#EF8A34", "#9E2733"


def area(x, y, w, h, colour):
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" fill="{colour}"/>'


def shape(path, colour):
    return f'<path d="{path}" fill="{colour}"/>'


def disc(x, y, r, colour):
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="{colour}"/>'


def line(path, colour, width):
    return f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{width}"/>'


def columns(*colours):
    return "".join(area(46 / len(colours) * i, 0, 46, 32, colour) for i, colour in enumerate(colours))


def rows(*colours):
    return "".join(area(0, 32 / len(colours) * i, 46, 32, colour) for i, colour in enumerate(colours))


def cross(ground, *bars):
    """The northern cross: colour and width of each bar, the widest first."""
    return area(0, 0, 46, 32, ground) + "".join(line("M0 16H46M16 0V32", colour, width) for colour, width in bars)


def star(x, y, r, colour):
    points = ((0, -1), (.22, -.31), (.95, -.31), (.36, .12), (.59, .81), (0, .38), (-.59, .81), (-.36, .12), (-.95, -.31), (-.22, -.31))
    return shape("M" + "L".join(f"{x + r * a:.1f} {y + r * b:.1f}" for a, b in points) + "Z", colour)


FLAGS = {
    "ae": rows(GREEN, WHITE, BLACK) + area(0, 0, 12, 32, RED),
    "ar": rows(SKY, WHITE, SKY) + disc(23, 16, 4, YELLOW),
    "at": rows(RED, WHITE, RED),
    "be": columns(BLACK, YELLOW, RED),
    "bg": rows(WHITE, GREEN, RED),
    "br": area(0, 0, 46, 32, GREEN) + shape("M23 4L42 16L23 28L4 16Z", YELLOW) + disc(23, 16, 7, NAVY) + line("M16.5 14.5Q23 13 29.5 18", WHITE, 1.8),
    "ca": columns(RED, WHITE, WHITE, RED) + shape("M23 5L25 9.5L28 8.5L27 14L31 11.5L32 14L35 14.5L30.5 19.5L31 21.5L24 21V27H22V21L15 21.5L15.5 19.5L11 14.5L14 14L15 11.5L19 14L18 8.5L21 9.5Z", RED),
    "ch": area(0, 0, 46, 32, RED) + line("M14 16H32M23 7V25", WHITE, 6),
    "cz": rows(WHITE, RED) + shape("M0 0L23 16L0 32Z", NAVY),
    "de": rows(BLACK, RED, YELLOW),
    "dk": cross(RED, (WHITE, 5)),
    "ee": rows(BLUE, BLACK, WHITE),
    "es": area(0, 0, 46, 32, RED) + area(0, 8, 46, 16, YELLOW) + area(11, 12, 6, 8, WINE) + area(12.5, 10, 3, 2, WINE),
    "fi": cross(WHITE, (NAVY, 7)),
    "fr": columns(NAVY, WHITE, RED),
    "gb": area(0, 0, 46, 32, NAVY) + line("M0 0L46 32M46 0L0 32", WHITE, 6.5) + line("M0 0L46 32M46 0L0 32", RED, 2.2) + line("M23 0V32M0 16H46", WHITE, 10) + line("M23 0V32M0 16H46", RED, 6),
    "gr": rows(*[BLUE, WHITE] * 4, BLUE) + area(0, 0, 17.8, 17.8, BLUE) + line("M0 8.9H17.8M8.9 0V17.8", WHITE, 3.6),
    "hu": rows(RED, WHITE, GREEN),
    "ie": columns(GREEN, WHITE, ORANGE),
    "il": area(0, 0, 46, 32, WHITE) + area(0, 4, 46, 4.5, BLUE) + area(0, 23.5, 46, 4.5, BLUE) + line("M23 10.5L27.8 18.8H18.2ZM23 21.5L18.2 13.2H27.8Z", BLUE, 1.6),
    "in": rows(ORANGE, WHITE, GREEN) + '<circle cx="23" cy="16" r="3.6" fill="none" stroke="#22386E" stroke-width="1.5"/>' + disc(23, 16, 1.2, NAVY),
    "it": columns(GREEN, WHITE, RED),
    "jp": area(0, 0, 46, 32, WHITE) + disc(23, 16, 8.5, RED),
    "nl": rows(RED, WHITE, NAVY),
    "no": cross(RED, (WHITE, 8), (NAVY, 4)),
    "pl": rows(WHITE, RED),
    "pt": area(0, 0, 46, 32, RED) + area(0, 0, 18, 32, GREEN) + disc(18, 16, 6.5, YELLOW) + shape("M14.5 12H21.5V17A3.5 3.5 0 0 1 14.5 17Z", WHITE) + shape("M16.3 13.5H19.7V17A1.7 1.7 0 0 1 16.3 17Z", RED),
    "ro": columns(NAVY, YELLOW, RED),
    "se": cross(BLUE, (YELLOW, 6)),
    "tr": area(0, 0, 46, 32, RED) + disc(18, 16, 8, WHITE) + disc(20.5, 16, 6.4, RED) + star(29, 16, 4.6, WHITE),
    "ua": rows(BLUE, YELLOW),
    "us": rows(*[RED, WHITE] * 4, RED) + area(0, 0, 21, 17.8, NAVY) + "".join(disc(x, y, 1.25, WHITE) for y in (4, 9, 14) for x in (4, 8.5, 13, 17.5)),
}


def pictures():
    return {code: '<svg xmlns="http://www.w3.org/2000/svg" width="46" height="32" data-density="2"><clipPath id="cut"><rect width="46" height="32" rx="6"/></clipPath>'
                  f'<g clip-path="url(#cut)">{flag}</g><rect x="1" y="1" width="44" height="30" rx="5" fill="none" stroke="#fff" stroke-opacity=".75" stroke-width="2"/>'
                  '<rect x=".5" y=".5" width="45" height="31" rx="5.5" fill="none" stroke="#4A2C1B" stroke-opacity=".35"/></svg>'
            for code, flag in FLAGS.items()}
