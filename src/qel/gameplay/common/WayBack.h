#pragma once

#include "qel/base/View.h"

namespace qel {

class QelAreaViewMediator;

/// Leaves a screen for the one from which the player came. When that isn't known, opens `host`.
void goBack(QelAreaViewMediator& view, const Route& host);

}  // namespace qel
