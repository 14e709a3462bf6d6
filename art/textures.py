"""Tiles that many models share."""
import math
import numpy as np
from scipy import ndimage
from studio.pictures import relief, wood
from studio.recipe import picture


@picture
def grain():
    """Near-white wood: whatever is painted keeps its colour and shows the grain."""
    return wood(512, 256, "#ffffff", "#b98d62", planks=1, figure=0.45, seed=4)


@picture
def felt_n():
    """Thousands of short curled fibres."""
    size, random = 256, np.random.default_rng(3)
    height = np.zeros((size, size))
    for _ in range(2600):
        x, y = random.random(2) * size
        angle, curl = random.random() * 6.283, random.normal() * 0.12
        for _ in range(random.integers(6, 18)):
            height[int(y) % size, int(x) % size] += 1
            x, y, angle = x + math.cos(angle), y + math.sin(angle), angle + curl
    height = ndimage.gaussian_filter(height, 0.8, mode="wrap")
    height += 6 * ndimage.gaussian_filter(random.random((size, size)), 3, mode="wrap")
    return relief(height, 0.9)


@picture
def weave_n():
    """Over and under: woven cloth."""
    size, threads = 128, 16
    y, x = np.mgrid[0:size, 0:size] / size * threads * np.pi
    over = np.sin(x) * np.sin(y) > 0
    return relief(np.where(over, np.abs(np.sin(x)), np.abs(np.sin(y))), 1.1)


@picture
def blob():
    """The soft shadow under a thing: white, and as opaque as it is dark there."""
    y, x = (np.mgrid[0:64, 0:64] + 0.5) / 32 - 1
    alpha = np.clip(1 - np.hypot(x, y), 0, 1)
    alpha = alpha * alpha * (3 - 2 * alpha)
    return np.dstack([np.ones((64, 64, 3)), alpha])
