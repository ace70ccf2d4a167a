#pragma once

#include <string>

#include "qel/gameplay/hero/api.h"

namespace qel {

/// The best step here that the player could pay for now.
HeroAdvice potentialAdvice(Client& client, const std::string& heroId);

}  // namespace qel
