#pragma once
#include "data/picture.h"

struct Stage;

// Three moods of light with dolls far and near, then every shader of the library at work.
Picture ContactSheet(Stage& stage);
