"""Toy babble: sung syllables that carry a mood and the melody of a sentence, never a language.

    hare = Voice(pitch=290, mouth=1.12, syllables="la vi lu na mio")
    sound = speak(hare, "happy, question, 5 syllables")
    sound = speak(hare, "yummy, statement, nyam nyam nyam")        # or the syllables themselves
    sound = speak(hare, "calm, waves, 2 2 3 syllables")            # three words, when its mouth says them in a talk

A voice may have words of its own, which are always sung on the same notes and end the lines that name them:

    narrator = Voice(pitch=220, words={"Fridge": "bri:4 ri:7 ri:4"})       # half tones above its home note
    sound = speak(narrator, "curious, call, 2 syllables, Fridge")

A voice is a buzz (its harmonics, drawn one by one) and a breath (noise), both coloured by the mouth: five formants
that move from sound to sound. Letters name those sounds; "y" and "w" glide, a lone "m" hums, "c" is a soft "sh".
"""
import itertools
import re
from dataclasses import dataclass, field, replace

import numpy as np

from .sound import RATE, dice, ending, noise, samples, shaped, swell, times

STEP = 96                      # the mouth moves 500 times a second
SHORTEST = 0.08                # seconds, of a vowel
FADING = 0.008                 # seconds that each syllable takes to fade


# ---- the sounds a mouth makes: three formants in Hz, how much voice, how much breath, seconds ----

VOWELS = {"a": (880, 1350, 2800), "e": (600, 2250, 2950), "i": (330, 2750, 3350), "o": (520, 920, 2700),
          "u": (360, 800, 2600)}
CONSONANTS = {
    "m": (270, 1000, 2200, .40, 0, .080), "n": (270, 1600, 2600, .40, 0, .070), "l": (370, 1150, 2800, .60, 0, .060),
    "r": (380, 1250, 1750, .60, 0, .060), "w": (330, 680, 2400, .65, 0, .060), "y": (300, 2650, 3300, .65, 0, .055),
    "v": (300, 1100, 2300, .40, .10, .055), "b": (260, 800, 2200, .07, 0, .050), "d": (260, 1850, 2800, .07, 0, .045),
    "g": (260, 2200, 2600, .07, 0, .050), "p": (400, 850, 2300, 0, .02, .060), "t": (400, 1900, 2900, 0, .02, .055),
    "k": (400, 2200, 2700, 0, .02, .060), "h": (None, None, None, .02, .70, .070), "f": (400, 1100, 2300, 0, .05, .080),
    "s": (400, 1800, 2900, 0, .05, .090), "c": (400, 1900, 2600, 0, .05, .110)}
BURSTS = {"b": (900, .20), "d": (3300, .20), "g": (1900, .22), "p": (1000, 4.0), "t": (3900, 2.5), "k": (2100, 4.0)}
HISSES = {"f": (4200, .75), "s": (5600, 1.2), "c": (3000, 1.7)}


@dataclass
class Voice:
    """One doll's throat."""
    pitch: float                       # its home note, in Hz
    mouth: float = 1.0                 # formants: above 1 a small head, below 1 a large one
    syllables: str = "la na mi bo"     # what it likes to say
    pace: float = 5.0                  # syllables a second
    softness: float = 1.1              # how fast overtones fade: 0.8 brassy, 1.6 hooting
    breath: float = 0.05
    slide: float = 0.035               # seconds from note to note
    vibrato: float = 0.25              # half tones, on long notes
    opens: float = 0.0                 # times the pitch, the lowest first formant: high notes pierce with a closed mouth
    growl: float = 0.0                 # every second swing of the throat is weaker
    tin: float = 0.0                   # a tin can around the head
    bubbles: float = 0.0               # a tremble in the throat, times a second
    laugh: str = "ha"
    span: float = 1.0                  # how far its melodies swing
    swing: float = 1.0                 # how uneven its long and short syllables are
    turn: tuple = ()                   # when its mouth speaks in a talk: beginning and end of each word, in seconds
    words: dict = field(default_factory=dict)


@dataclass
class Mood:
    pace: float = 1.0                  # times the doll's own
    lift: float = 0.0                  # half tones above its home note
    span: float = 1.0                  # how far the melody swings
    scale: tuple = (0, 2, 4, 7, 9)     # five notes that always agree; sad ones below
    softness: float = 0.0
    breath: float = 0.0
    vibrato: float = 1.0
    swing: float = 0.25                # how uneven long and short syllables are
    looseness: float = 1.0             # how much the voice slides and wanders around its notes
    lilt: float = 1.0                  # how far it leaves them, as speech does


MINOR = (0, 3, 5, 7, 10)
MOODS = {
    "calm": Mood(),
    "happy": Mood(pace=1.12, lift=2, span=1.25, softness=-0.10),
    "proud": Mood(pace=0.92, lift=1, span=1.1, softness=-0.05, vibrato=1.5),
    "curious": Mood(pace=1.0, lift=1.5, span=1.2, breath=0.02),
    "surprised": Mood(pace=1.0, lift=4, span=1.4, softness=-0.15),
    "yummy": Mood(pace=0.95, lift=0, span=0.9, softness=0.10, vibrato=0.6),
    "disgusted": Mood(pace=0.85, lift=-2, span=0.8, scale=MINOR, softness=-0.20, vibrato=0.2),
    "sleepy": Mood(pace=0.55, lift=-3, span=0.7, softness=0.35, breath=0.10, vibrato=0.5),
    "sad": Mood(pace=0.68, lift=-2, span=0.75, scale=MINOR, softness=0.25, breath=0.06),
    "laughing": Mood(pace=1.35, lift=3, span=0.9, breath=0.10, vibrato=0.0, swing=0.0),
    "thoughtful": Mood(pace=0.62, lift=-1, span=0.8, softness=0.15, breath=0.02, swing=0.4),
    "singing": Mood(pace=0.62, lift=2, span=1.0, softness=0.05, vibrato=1.4, swing=0.0, looseness=0.2, lilt=0.0),
}

# Melodies: steps of the scale over the length of a sentence, how the last syllable bends in half tones, and how drawn out.
MELODIES = {
    "statement": (((2, 3, 2, 1, 0), (1, 3, 4, 2, 0), (3, 2, 3, 1, 0)), -1.5, 1.0),
    "question": (((2, 1, 2, 4), (1, 2, 1, 5), (3, 2, 1, 4)), 4.0, 1.0),
    "call": (((4, 2), (5, 3), (2, 4)), 0.0, 1.45),
    "exclamation": (((1, 4, 3), (2, 5, 4), (0, 4, 2)), -0.5, 1.15),
    "waves": (((1, 3, 1, 3, 2, 0), (0, 2, 4, 2, 1, 0), (2, 0, 2, 1, 3, 0)), -1.0, 1.0),
    "falling": (((5, 4, 3, 1, 0), (4, 3, 2, 1, 0), (5, 3, 2, 0)), -3.0, 1.0),
    "level": (((1, 1, 2, 1), (0, 1, 1), (1, 0, 0)), 1.0, 1.0),
}


# ---- from a line of text to notes ----

@dataclass
class Syllable:
    letters: str
    note: float                        # half tones above the doll's home note
    seconds: float
    path: tuple = (0.0,)               # how the pitch moves on within the syllable, in half tones
    stress: float = 1.0
    until: float = 0.0                 # silence follows until then, in seconds from the beginning


def read_line(voice, line, rng):
    """ "happy, question, 5 syllables" -> the mood, and the syllables with their notes."""
    mood, melody, letters, word, counts = "calm", "statement", [], [], []
    for part in map(str.strip, line.split(",")):
        count = re.fullmatch(r"([\d ]+) syllables?", part)
        if part in MOODS:
            mood = part
        elif part in MELODIES:
            melody = part
        elif part in voice.words:
            word = _word(voice, part)
        elif count:
            counts = [int(number) for number in count[1].split()]
            letters = list(rng.permutation(voice.syllables.split() * 3)[:sum(counts)])
        else:
            letters = [voice.laugh if word == "laugh" else word for word in part.split()]
    if not letters and not word:
        raise ValueError(f"'{line}' says neither how many syllables nor which")
    mood = replace(MOODS[mood], swing=MOODS[mood].swing * voice.swing)
    syllables = _melody(voice, mood, melody, letters, rng) if letters else []
    if len(counts) > 1:
        _in_words(syllables, counts, voice.turn)
    return mood, syllables + word


def _in_words(syllables, counts, times):
    """Each word fills its time, and then the mouth is shut."""
    rest = iter(syllables)
    for number, (count, (begin, end)) in enumerate(zip(counts, times, strict=True)):
        said = list(itertools.islice(rest, count))
        usual = sum(syllable.seconds for syllable in said)
        shortest = [_shortest(syllable.letters) for syllable in said]
        spare = max(0, end - begin - FADING * count - sum(shortest))
        for syllable, least in zip(said, shortest):
            syllable.seconds = least + spare * syllable.seconds / usual
        said[-1].until = times[number + 1][0] if number + 1 < len(times) else 0


def _shortest(letters):
    return sum(seconds or SHORTEST for *_, seconds in _letters(letters))


def _word(voice, name):
    """Slower than what is said around it, the last syllable most of all."""
    notes = [syllable.split(":") for syllable in voice.words[name].split()]
    lengths = [1.15] * (len(notes) - 1) + [1.8]
    return [Syllable(letters, float(note), length * _length(letters) / voice.pace)
            for (letters, note), length in zip(notes, lengths)]


def _melody(voice, mood, name, letters, rng):
    shapes, bend, drawn_out = MELODIES[name]
    pace = voice.pace * mood.pace / drawn_out
    shape = 2 + voice.span * (np.array(shapes[rng.integers(len(shapes))]) - 2)
    if len(letters) == 1:              # one long cry takes the whole melody in one breath
        notes = [0.8 * _note(mood, step) + 1.3 * rng.normal() for step in shape]
        seconds = (1.9 + 0.5 * rng.random()) * _length(letters[0]) / pace
        return [Syllable(letters[0], notes[0], seconds, tuple(note - notes[0] for note in notes))]
    steps = np.interp(np.linspace(0, len(shape) - 1, len(letters)), range(len(shape)), shape)
    syllables = []
    for number, (word, step) in enumerate(zip(letters, steps)):
        last, strong = number == len(letters) - 1, number % 2 == len(letters) % 2
        length = (1 + mood.swing * (1 if strong else -1)) * (1.45 if last else 1) * (1 + 0.06 * rng.normal())
        syllables.append(Syllable(word, _note(mood, step), length * _length(word) / pace,
                                  (0, 0, bend * mood.span) if last else (0,), 1.0 if strong or last else 0.8))
    return syllables


def _note(mood, step):
    """A step of the melody in half tones. A wide mood takes larger steps, but never leaves the scale."""
    octave, degree = divmod(round(step * mood.span), len(mood.scale))
    return mood.lift + 12 * octave + mood.scale[degree]


def _length(word):
    """ "wao" takes longer than "la"."""
    return 1 + 0.4 * max(0, sum(letter in VOWELS for letter in word) - 1)


# ---- from notes to sound ----

def speak(voice, line, take=0):
    rng = dice(voice.pitch, line, take)
    mood, syllables = read_line(voice, line, rng)
    return sing(voice, syllables, mood, rng)


def sing(voice, syllables, mood=MOODS["singing"], rng=None):
    rng = rng or dice(voice.pitch, len(syllables))
    mouth, voiced, breath, extras, frames = _mouth(syllables, rng)
    pitch = _pitch(voice, syllables, mood, frames, len(voiced), rng)
    seconds = len(voiced) * STEP / RATE
    formants = mouth * voice.mouth
    formants[:, 0] = np.maximum(formants[:, 0], voice.opens * pitch)
    softness = voice.softness + mood.softness
    sound = _buzz(pitch, formants, voiced, softness, voice.growl, rng)
    airy = 6 * (voice.breath + mood.breath)
    sound = sound + _breath(formants, breath + airy * voiced, seconds, rng)[:len(sound)]
    for at, hiss in extras:
        start = samples(at)
        count = min(len(hiss), len(sound) - start)
        sound[start:start + count] += hiss[:count]
    if voice.bubbles:
        t = np.arange(len(sound)) / RATE
        sound = sound * (1 - 0.28 * (0.5 + 0.5 * np.sin(2 * np.pi * voice.bubbles * t)))
    if voice.tin:
        sound = _in_a_tin(sound, voice.tin)
    return sound * np.minimum(1, np.arange(len(sound)) / samples(0.004)) * ending(len(sound), 0.02)


def _letters(word):
    """What a syllable consists of: (letter, formants, voice, breath, seconds or none for "as long as it takes")."""
    vowels = [letter for letter in word if letter in VOWELS]
    for place, letter in enumerate(word):
        if letter in VOWELS:
            yield letter, VOWELS[letter], 1.0, 0.0, None
        else:
            *formants, voiced, breath, seconds = CONSONANTS[letter]
            following = [v for v in word[place:] if v in VOWELS] or vowels or ["a"]
            hums = not vowels and letter in "mn"
            formants = formants if formants[0] else VOWELS[following[0]]
            yield letter, formants, 0.75 if hums else voiced, breath, None if hums else seconds
            if letter in "ptk":                    # air, before the voice begins
                yield "", VOWELS[following[0]], 0.03, 1.0, 0.035


def _mouth(syllables, rng):
    """Where the formants stand and how much voice and breath there is, 500 times a second."""
    formants, voiced, breath, extras, frames, at = [], [], [], [], [], 0.0
    for number, syllable in enumerate(syllables):
        start = len(formants)
        sounds = list(_letters(syllable.letters))
        open_sounds = sum(seconds is None for *_, seconds in sounds)
        spoken = sum(seconds or 0 for *_, seconds in sounds)
        rest = max(syllable.seconds - spoken, SHORTEST * open_sounds)
        for place, (letter, target, voice, air, seconds) in enumerate(sounds):
            seconds = seconds or rest / open_sounds
            if number == 0 and place == 0:         # who is touched answers at once
                seconds *= 0.5 if letter in HISSES else 0.1 if letter in BURSTS else 1
            count = max(1, round(seconds * RATE / STEP))
            formants += [target] * count
            voiced += [voice * syllable.stress] * count
            breath += [air] * count
            at = len(voiced) * STEP / RATE
            if letter in BURSTS:
                centre, gain = BURSTS[letter]
                extras.append((at - 0.004, gain * _puff(0.030, centre, rng, 0.005)))
            if letter in HISSES:
                centre, gain = HISSES[letter]
                extras.append((max(0, at - seconds), gain * _puff(seconds + 0.03, centre, rng)))
        voiced[start:] = voiced[start:] * _effort(len(voiced) - start, number == len(syllables) - 1)
        formants += [formants[-1]] * 4
        voiced += [voiced[-1] * 0.55] * 4          # syllables stand apart, like notes on a flute
        breath += [breath[-1]] * 4
        silence = max(0, round(syllable.until * RATE / STEP) - len(formants))
        formants += [formants[-1]] * silence
        voiced += [0.0] * silence
        breath += [0.0] * silence
        frames.append(len(formants) - start)
    tail = 30
    formants = np.array(formants + [formants[-1]] * tail, float)
    voiced = np.array(voiced + [0.0] * tail)
    breath = np.array(breath + [0.0] * tail)
    # The mouth moves in log pitch, and not at once.
    return np.exp(_smooth(np.log(formants), 7)), _smooth(voiced, 5), _smooth(breath, 5), extras, frames


def _effort(frames, is_last):
    """Nobody holds a syllable like an organ: it is strongest when it has just begun, and the last one dies away."""
    place = np.linspace(0, 1, frames)
    effort = 1 - 0.45 * np.clip((place - 0.3) / 0.7, 0, 1)
    return effort * np.cos(np.clip((place - 0.55) / 0.45, 0, 0.95) * np.pi / 2) if is_last else effort


def _smooth(track, width):
    reach = np.arange(-3 * width, 3 * width + 1)
    bell = np.exp(-0.5 * (reach / width) ** 2)
    padded = np.pad(track, [(3 * width, 3 * width)] + [(0, 0)] * (track.ndim - 1), mode="edge")
    convolve = lambda column: np.convolve(column, bell / bell.sum(), "valid")
    return convolve(padded) if track.ndim == 1 else np.stack([convolve(column) for column in padded.T], 1)


def _puff(seconds, centre, rng, decay=None):
    air = shaped(noise(seconds, rng), lambda frequencies, place: np.exp(-(np.log(frequencies / centre) / 0.45) ** 2),
                 256)
    return air * (np.exp(-times(seconds) / decay) if decay else swell(seconds, 0.03, 0.04))


def _pitch(voice, syllables, mood, frames, count, rng):
    """The melody: notes, slides between them, bends, vibrato on long notes and a little human wandering."""
    notes, vibrato = [], []
    for syllable, length in zip(syllables, frames):
        place = np.linspace(0, 1, length)
        t = np.arange(length) * STEP / RATE
        scoop = -0.9 * mood.looseness * np.exp(-t / 0.05)
        lilt = mood.lilt * (1.1 * syllable.stress ** 2 * np.sin(np.pi * place) - 0.8 * place)
        notes += list(syllable.note + scoop + lilt +
                      np.interp(place, np.linspace(0, 1, len(syllable.path)), syllable.path))
        vibrato += list(np.clip((t - 0.16) / 0.2, 0, 1))
    notes = np.pad(notes, (0, count - len(notes)), mode="edge")
    vibrato = np.pad(vibrato, (0, count - len(vibrato)), mode="edge")
    notes = _smooth(notes, max(1, round(voice.slide * RATE / STEP / 2)))
    t = np.arange(count) * STEP / RATE
    wander = _smooth(rng.normal(size=count), 25) * 0.9 * mood.looseness
    wander = wander + _smooth(rng.normal(size=count), 50) * 2.0 * mood.lilt
    notes = notes + vibrato * voice.vibrato * mood.vibrato * np.sin(2 * np.pi * 5.6 * t) + wander
    return voice.pitch * 2 ** (notes / 12)


def _colour(frequencies, formants):
    """What the mouth does to a frequency: five resonances in a row, as complex gain."""
    first, second, third = formants.T
    gain = np.ones(frequencies.shape, complex)
    resonances = ((first, 70 + 0.04 * first), (second, 80 + 0.04 * second), (third, 120 + 0.04 * third),
                  (third * 1.33, 260.0), (third * 1.72, 380.0))
    for centre, width in resonances:
        pole = centre ** 2 + (width / 2) ** 2
        gain = gain * pole / (pole - frequencies ** 2 + 1j * frequencies * width)
    return gain


def _buzz(pitch, formants, voiced, softness, growl, rng):
    """Harmonic after harmonic, each as strong as source and mouth make it at that moment."""
    harmonics = np.arange(1, 80) / (2 if growl else 1)
    harmonics = harmonics[harmonics * pitch.min() < 9000]
    gains = []
    tilt = softness + 0.15 * (1 - np.clip(voiced, 0, 1))       # who speaks up, speaks brighter
    for harmonic in harmonics:
        frequencies = harmonic * pitch
        source = harmonic ** -tilt * np.sqrt(1 + (frequencies / 2400) ** 2) * np.clip((9500 - frequencies) / 1500, 0, 1)
        gain = source * _colour(frequencies, formants) * (growl if harmonic % 1 else 1)
        gains.append(gain / (1 + 0.06 * np.abs(gain)))      # strong resonances of a high voice would whistle
    # Open vowels are louder than closed ones; a singer evens most of that out.
    size = np.sqrt((np.abs(gains) ** 2).sum(0))
    strength = voiced * (size / 3) ** -0.7 * (1 + 0.30 * _smooth(rng.normal(size=len(pitch)), 6))
    swing = np.exp(2j * np.pi * np.cumsum(_between(pitch)) / RATE / (2 if growl else 1))
    sound, turn = np.zeros(len(swing)), np.ones(len(swing), complex)
    for gain in gains:
        turn *= swing
        sound += (_between(gain * strength) * turn).real
    return sound


def _between(frames):
    """A value for every sample, along straight lines from frame to frame."""
    following = np.append(frames[1:], frames[-1])
    return (frames[:, None] + (following - frames)[:, None] * np.linspace(0, 1, STEP, endpoint=False)).ravel()


def _breath(formants, strength, seconds, rng):
    def colour(frequencies, place):
        frame = min(int(place * len(formants)), len(formants) - 1)
        here = np.repeat(formants[frame:frame + 1], len(frequencies), 0)
        gain = np.abs(_colour(frequencies, here)) * np.sqrt(frequencies / 1500)
        return strength[frame] * gain / (1 + 0.15 * gain) * (frequencies < 9000)
    return 0.35 * shaped(noise(seconds, rng), colour, 512)


def _in_a_tin(sound, amount):
    """The head of a robot: a few narrow echoes that give every vowel the same bright rim."""
    result = sound.copy()
    for delay, gain in ((0.00083, 0.7), (0.00127, -0.5), (0.0021, 0.4)):
        shift = samples(delay)
        echo = np.zeros(len(sound))
        echo[shift:] = sound[:-shift]
        for _ in range(3):
            result = result + amount * gain * echo
            echo = np.concatenate([np.zeros(shift), echo[:-shift]]) * 0.6
    return result
