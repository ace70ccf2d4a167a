#pragma once

/// Top Billing for other features: its screens, and the system that knows its state and shows its fights.
#include "qel/gameplay/ruxfight/controller/RuxFightSystem.h"
#include "qel/gameplay/ruxfight/keys.h"
