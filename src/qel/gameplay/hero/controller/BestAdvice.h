#pragma once

#include <functional>

#include "qel/gameplay/hero/api.h"

namespace qel {

class Hero;

/// Of everything that the player could pay for now, the step that makes this hero strongest.
HeroAdvice bestAdvice(Client& client, const Hero& hero, const std::function<void(StrengthenViewType)>& openPage);

}  // namespace qel
