#pragma once

#include "qel/base/View.h"

namespace qel {

class QelAreaViewMediator;

/// Leaves a screen for the one below it. After a fight nothing lies there: then for `host`, from where one comes to it.
void goBack(QelAreaViewMediator& view, const Route& host);

}  // namespace qel
