#pragma once
// Later versions: NextMinor of 1.2.3 is 1.3.0. What a version leaves out stays out, unless it is stepped itself.
#include "data/version.h"

Version NextMajor(const Version& version, int step = 1);
Version NextMinor(const Version& version, int step = 1);
Version NextBuild(const Version& version, int step = 1);
Version NextRevision(const Version& version, int step = 1);
// Adds to each number. One that is left out counts as -1, so that 1 more writes it as 0.
Version WithStep(const Version& version, int major = 0, int minor = 0, int build = 0, int revision = 0);
