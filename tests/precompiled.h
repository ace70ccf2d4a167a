#include <gtest/gtest.h>

#include "common/precompiled.h"
