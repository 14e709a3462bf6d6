#include "game/touch/touch_manager.h"

TYPE(TouchManager, "Vantor.TouchInput.TouchManager") { type.Base<SubjectObserver>(); }
