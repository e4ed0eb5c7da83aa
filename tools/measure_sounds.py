#!/usr/bin/env python3
"""Measures the effects in data/sounds, or the given sound files, and prints a line for each:

bands     share of the 31 third-octave bands from 20 Hz to 20 kHz that are within 40 dB of the loudest. Low values sound
          like beeps.
width     level of the difference between left and right relative to their sum: 0 for mono, 1 for unrelated sides.
end       dB between the loudest 50 ms and the last 50 ms. Effects below 26 sound cut off.
loudness  dB of the loudest 100 ms relative to full scale, weighted like hearing.

tools/make-sounds uses it to set the loudness of the effects."""
import array
import cmath
import glob
import math
import os
import shutil
import statistics
import subprocess
import sys
from multiprocessing import Pool

RATE = 44100
SOUNDS = os.path.join(os.path.dirname(os.path.abspath(__file__)), "..", "data", "sounds")
LOOPS = ("music-", "ambience-", "van-", "film-")


def decibels(power, reference=1):
    return 10 * math.log10(max(power, 1e-12) / max(reference, 1e-12))


def parts(left, right, seconds, rate=RATE):
    """The power of overlapping parts, and of the last one."""
    size = int(seconds * rate)
    power = [l * l + r * r for l, r in zip(left, right)]
    return [sum(power[i : i + size]) / size for i in range(0, len(power), size // 4)], sum(power[-size:]) / size


def loudness(left, right, rate=RATE):
    """Applies the K-weighting of ITU-R BS.1770: raised treble, then a high pass."""
    k = math.tan(math.pi * 1681.97 / rate)
    high, middle = 10 ** (4 / 20), 10 ** (2 / 20)
    treble = (high + middle * k / 0.7072 + k * k, 2 * (k * k - high), high - middle * k / 0.7072 + k * k, k, 0.7072)
    sides = left, right
    for b0, b1, b2, k, q in treble, (1, -2, 1, math.tan(math.pi * 38.135 / rate), 0.5003):
        a0 = 1 + k / q + k * k
        a1, a2 = 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0
        if q == 0.7072:
            b0, b1, b2 = b0 / a0, b1 / a0, b2 / a0
        filtered = []
        for side in sides:
            x1 = x2 = y1 = y2 = 0.0
            out = []
            for x in side:
                y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2
                x1, x2, y1, y2 = x, x1, y, y1
                out.append(y)
            filtered.append(out)
        sides = filtered
    return decibels(max(parts(*sides, 0.1, rate)[0]))


def fourier(samples):
    n = len(samples)
    if n == 1:
        return samples
    even, odd = fourier(samples[::2]), fourier(samples[1::2])
    turned = [cmath.exp(-2j * math.pi * i / n) * v for i, v in enumerate(odd)]
    return [a + b for a, b in zip(even, turned)] + [a - b for a, b in zip(even, turned)]


def share_of_bands(left, right):
    """Analyses the loudest 0.37 s."""
    size = 1 << 14
    step = size // 8
    power = [sum(l * l + r * r for l, r in zip(left[i : i + step], right[i : i + step])) for i in range(0, len(left), step)]
    start = step * max(range(len(power)), key=lambda i: sum(power[i : i + 8]))
    window = [complex(l, r) for l, r in zip(left[start : start + size], right[start : start + size])]
    window = [v * (0.5 - 0.5 * math.cos(2 * math.pi * i / size)) for i, v in enumerate(window)] + [0j] * (size - len(window))
    both, bands = fourier(window), [0.0] * 31
    for i in range(1, size // 2):
        band = round(3 * math.log2(i * RATE / size / 1000)) + 17
        if 0 <= band < 31:
            # The spectrum of left + i * right holds that of both sides, mirrored at the middle.
            bands[band] += abs(both[i]) ** 2 + abs(both[-i]) ** 2
    return sum(decibels(power, max(bands)) > -40 for power in bands) / 31


def measure(file):
    """Returns the values of the four columns."""
    command = ["sox", file, "-t", "raw", "-r", str(RATE), "-c", "2", "-e", "float", "-b", "32", "-"]
    samples = array.array("f", subprocess.run(command, check=True, capture_output=True).stdout)
    left, right = samples[::2], samples[1::2]
    difference = sum((l - r) ** 2 for l, r in zip(left, right))
    width = math.sqrt(difference / max(sum((l + r) ** 2 for l, r in zip(left, right)), 1e-12))
    power, end = parts(left, right, 0.05)
    return share_of_bands(left, right), width, decibels(max(power), end), loudness(left, right)


def main():
    if not shutil.which("sox"):
        sys.exit("measure_sounds: sox is missing (Debian packages sox and libsox-fmt-all)")
    files = sys.argv[1:] or [
        file for file in sorted(glob.glob(os.path.join(SOUNDS, "*.ogg"))) if not os.path.basename(file).startswith(LOOPS)
    ]
    with Pool() as pool:
        rows = pool.map(measure, files, 1)
    print("%-24s %5s %5s %5s %8s" % ("", "bands", "width", "end", "loudness"))
    names = [os.path.splitext(os.path.basename(file))[0] for file in files]
    for name, row in [*zip(names, rows), ("median", [statistics.median(column) for column in zip(*rows)])]:
        print("%-24s %5.2f %5.2f %5.0f %8.1f" % (name, *row))


if __name__ == "__main__":
    main()
