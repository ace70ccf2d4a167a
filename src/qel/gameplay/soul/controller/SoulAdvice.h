#pragma once

#include <string>

#include "qel/gameplay/hero/api.h"

namespace qel {

/// The step of the hero's souls that adds most combat, of those that the player can pay now.
HeroAdvice soulAdvice(Client& client, const std::string& heroId);

}  // namespace qel
