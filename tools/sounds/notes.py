"""Notes by their names: c4 is middle C, f#5 and bb3 carry a sign."""

import re

STEPS = {"c": 0, "d": 2, "e": 4, "f": 5, "g": 7, "a": 9, "b": 11}
SIGNS = {"#": 1, "b": -1, "n": 0}
SCALES = {"major": (0, 2, 4, 5, 7, 9, 11), "dorian": (0, 2, 3, 5, 7, 9, 10), "phrygian": (0, 1, 3, 5, 7, 8, 10),
          "lydian": (0, 2, 4, 6, 7, 9, 11), "mixolydian": (0, 2, 4, 5, 7, 9, 10), "minor": (0, 2, 3, 5, 7, 8, 10),
          "harmonic": (0, 2, 3, 5, 7, 8, 11)}
LETTERS = "cdefgab"


class Key:
    def __init__(self, tonic, scale):
        first = LETTERS.index(tonic[0])
        ground = STEPS[tonic[0]] + SIGNS[tonic[1:] or "n"]
        self.signs = {}
        for step, height in enumerate(SCALES[scale]):
            letter = LETTERS[(first + step) % 7]
            self.signs[letter] = (ground + height - STEPS[letter] + 6) % 12 - 6

    def hertz(self, name):
        """A note without a sign of its own takes the key's; n takes it away."""
        match = re.fullmatch(r"([a-g])([#bn]?)(\d)", str(name))
        if not match:
            raise ValueError(f"'{name}' is no note")
        letter, sign, octave = match.groups()
        step = STEPS[letter] + (SIGNS[sign] if sign else self.signs[letter])
        return 440 * 2 ** ((step - 9) / 12 + int(octave) - 4)

    def above(self, chord, degree, lowest):
        """The note so many steps of the scale above a chord's own, which is the first from the lowest Hz up."""
        octave = next(octave for octave in range(9) if self.hertz(f"{chord}{octave}") >= lowest * .99)
        index = LETTERS.index(chord) + degree - 1
        return self.hertz(f"{LETTERS[index % 7]}{octave + index // 7}")


PLAIN = Key("c", "major")
