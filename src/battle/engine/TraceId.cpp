#include "battle/engine/TraceId.h"
