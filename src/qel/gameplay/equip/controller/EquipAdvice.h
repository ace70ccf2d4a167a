#pragma once

#include <string>

#include "qel/gameplay/hero/api.h"

namespace qel {

/// The step of the hero's equipment that adds most combat, of those that the player can pay now.
HeroAdvice equipAdvice(Client& client, const std::string& heroId);

}  // namespace qel
