#pragma once

#include "qel/gameplay/hero/api.h"

namespace qel {

class Hero;
class HeroPageHost;

/// Of everything that the player could pay for now, the step that makes this hero strongest. `screen` shows the hero,
/// and opens the page for the step.
HeroAdvice bestAdvice(Client& client, const Hero& hero, HeroPageHost& screen);

}  // namespace qel
