#include "support/battle/ShownBattle.h"

#include <gtest/gtest.h>
