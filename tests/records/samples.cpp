/*
 * Defines the setter and the constructor through which the sample records are filled.
 */
#include "tests/records/samples.h"

void OneWay::SetWritten(int32_t value) { WrittenValue = value; }
// Size 2 gives weight 20.
MadeLate::MadeLate(int32_t size) : _size(size), _weight(size * 10) {}
