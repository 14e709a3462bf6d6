"""Velvetine's pyjama: clouds on lilac."""
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, cloud, night
from studio.tailor import LONG, shoes, top, trousers

LILAC = "#B9A2DE"


@garment(in_wardrobe=False)
def cloud_top():
    return top("CloudTop", night(LILAC, cloud), CREAM, sleeves=LONG)


@garment(in_wardrobe=False)
def cloud_trousers():
    return trousers("CloudTrousers", night(LILAC, cloud), CREAM)


@garment(in_wardrobe=False)
def cloud_slippers():
    return shoes("CloudSlippers", dyed(CREAM), LILAC)
