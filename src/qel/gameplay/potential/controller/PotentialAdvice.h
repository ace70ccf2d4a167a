#pragma once

#include <string>

#include "qel/gameplay/hero/api.h"

namespace qel {

/// The next step of the hero's potentials, if the player can pay it now.
HeroAdvice potentialAdvice(Client& client, const std::string& heroId);

}  // namespace qel
