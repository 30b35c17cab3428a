"""The eight faces of the match chat: a checker that shows its mood, by the names the chat uses."""

INK = "#3A1A14"
TONGUE = "#D9655B"


def ink(path, width=5, colour=INK):
    return f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"/>'


def fill(path, colour=INK):
    return f'<path d="{path}" fill="{colour}"/>'


def disc(x, y, r, colour=INK):
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="{colour}"/>'


def eye(x, y, r=5.5):
    return disc(x, y, r) + disc(x - r * .3, y - r * .4, r * .36, "#fff")


def stare(x, y):
    return disc(x, y, 10.5, INK) + disc(x, y, 9, "#fff") + disc(x, y + .5, 3.2)


def coin(x):
    return disc(x, -8, 15.5) + f'<use href="#coin" x="{x - 14}" y="-22" width="28" height="28"/>'


FACES = {  # colour from the light to the shade, then what the face does
    "happy": ("#FFE9A6", "#FFC857", "#E08F2C",
              ink("M-22 -7Q-15 -18 -8 -7M8 -7Q15 -18 22 -7") + fill("M-21 4H21C21 20 11 28 0 28C-11 28 -21 20 -21 4Z") + fill("M-11 24C-8 15 8 15 11 24C7 27 4 28 0 28C-4 28 -7 27 -11 24Z", TONGUE)
              + fill("M-17 4H17V8H-17Z", "#fff")),
    "welldone": ("#D7F0B0", "#8CC276", "#4A8A5C",
                 eye(-14, -10) + ink("M8 -9Q14 -17 20 -9") + ink("M-19 6Q-8 19 7 11")
                 + '<g transform="translate(22 22) rotate(-8)">' + fill("M-15 -1H-8L-1 -21C0 -25 9 -24 8 -16L6.5 -7H17C21 -7 23 -3 21 0C23 2 23 6 20 8C21 11 20 14 17 15C17 18 15 20 12 20H-15Z", "#7C4E2C")
                 + fill("M-7 1L0.5 -19.5C1.5 -22.5 6.5 -21.5 6 -16.5L4.2 -5H16.5C20 -5 20 0 17 1C20.5 2 20 6.5 16.5 7C19 8.5 17.5 13 14.5 13C15.5 16 13.5 18 11.5 18H-7Z", "#FFF3D6")
                 + ink("M10 1H16M10 7H16M9 13H14", 1.8, "#C9A878") + fill("M-13.5 .5H-7V18.5H-13.5Z", "#AF3B2D") + "</g>"),
    "taunting": ("#FFE0A0", "#F7A948", "#C96A24",
                 eye(-14, -8, 6.5) + ink("M8 -8L20 -8") + ink("M-23 -21Q-15 -27 -6 -20M8 -16L21 -20", 4.5) + ink("M-20 7Q0 17 20 5")
                 + fill("M-5 11H15V24C15 36 -5 36 -5 24Z", INK) + fill("M-2 12H12V24C12 32 -2 32 -2 24Z", TONGUE) + ink("M5 14V23", 2.5, "#A43F3A")),
    "dollars": ("#FFF0B0", "#FFCB50", "#C98222",
                coin(-16) + coin(16) + fill("M-22 9H22C21 24 11 29 0 29C-11 29 -21 24 -22 9Z") + fill("M-17.5 12H17.5C17 16 15 19 13 20H-13C-15 19 -17 16 -17.5 12Z", "#fff") + ink("M-6 12V20M6 12V20", 1.8, "#C9B8A0")),
    "sleeping": ("#E9D5F2", "#B994CF", "#77529A",
                 ink("M-23 -1Q-15 8 -8 -1M8 -1Q15 8 23 -1") + f'<ellipse cx="1" cy="18" rx="6" ry="7.5" fill="{INK}"/>'
                 + fill("M-48 -15C-46 -38 -24 -50 2 -50C31 -50 52 -30 48 4L37 4C38 -9 31 -16 18 -19C-5 -24 -27 -22 -48 -15Z", "#22386E") + fill("M-46 -17C-43 -38 -22 -48 2 -48C29 -48 49 -30 46 3L39 3C40 -10 32 -18 18 -21C-5 -26 -26 -24 -46 -17Z", "#4A6FA8")
                 + ink("M-29 -37Q-23 -31 -22 -24M-9 -45Q-4 -35 -3 -26M14 -45Q19 -34 17 -24M34 -35Q37 -25 31 -17", 4.5, "#F5E7C9") + ink("M-44 -14Q-12 -24 22 -16", 8, "#F5E7C9") + disc(42, 7, 7.5, "#94632A") + disc(41, 6, 6.5, "#F0C25E")),
    "angry": ("#F2A08A", "#CB4F3C", "#7E2018",
              ink("M-25 -19L-7 -10M25 -19L7 -10", 6) + disc(-14, -4, 5) + disc(14, -4, 5) + fill("M-20 25C-21 11 -12 9 0 9C12 9 21 11 20 25Z") + fill("M-16 21.5C-16 14 -10 12.5 0 12.5C10 12.5 16 14 16 21.5Z", "#fff") + ink("M-5.5 13V21M5.5 13V21M-16 17.5H16", 1.8)),
    "scared": ("#E4F2F4", "#A9CCD8", "#5F8CA6",
               ink("M-25 -23Q-19 -29 -11 -27M25 -23Q19 -29 11 -27", 4) + stare(-14, -9) + stare(14, -9) + ink("M-20 18L-13 12L-6.5 18L0 12L6.5 18L13 12L20 18", 5) + fill("M33 -20C38 -12 39 -9 36 -6C33 -4 29 -6 29 -10C29 -13 31 -16 33 -20Z", "#3F86B8")),
    "crying": ("#D3E6F5", "#8DB6DC", "#46709F",
               ink("M-24 -15Q-16 -17 -9 -23M24 -15Q16 -17 9 -23", 4.5) + ink("M-22 -5Q-15 1 -8 -5M8 -5Q15 1 22 -5") + fill("M-14 26C-13 13 -7 10 0 10C7 10 13 13 14 26C8 22 -8 22 -14 26Z")
               + fill("M-20 1H-11V31C-14 34 -18 33 -20 31ZM20 1H11V31C14 34 18 33 20 31Z", "#2F74B0") + fill("M-18.5 2H-14.5V31H-18.5ZM12.5 2H16.5V31H12.5Z", "#BFE4FA")),
}


def face(light, middle, shade, mood):
    return f'''<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="-50 -50 100 100" data-density="2">
<radialGradient id="skin" cx=".34" cy=".3" r=".8"><stop stop-color="{light}"/><stop offset=".5" stop-color="{middle}"/><stop offset="1" stop-color="{shade}"/></radialGradient>
<circle r="49.5" fill="#6E5030"/><circle r="48" fill="url(#iv-rim)"/><circle r="42.5" fill="#8A6A40"/><circle r="41" fill="url(#skin)"/>{mood}</svg>'''


def pictures():
    return {name: face(*drawing) for name, drawing in FACES.items()}
