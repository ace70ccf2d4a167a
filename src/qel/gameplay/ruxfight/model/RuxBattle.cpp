/*
 * Builds the settings of a fight from config constants: three depend on the mode, while AiRules is
 * the same for both.
 */
#include "qel/gameplay/ruxfight/model/RuxBattle.h"

#include <stdexcept>
#include <string>

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

Value makeRuxConfig(World& world, std::string_view mode) {
  if (mode != kRuxMode1V1 && mode != kRuxMode3V3)
    throw std::logic_error("No config record for rux mode: " + std::string(mode));
  // Appends the mode to the prefix, so RUX_Matrix_ becomes RUX_Matrix_3V3; the check above lets no
  // other suffix through.
  const auto constant = [&](const char* name) -> const Value& {
    return world.config().constant(std::string(name) + std::string(mode));
  };
  return Value::map({{"StageBattleConfig", constant("RUX_StageBattleConfig_")},
                     {"BattleMatrix", constant("RUX_Matrix_")},
                     {"VictoryConditions", constant("RUX_VictoryConditions_")},
                     {"AiRules", world.config().constant("RUX_PlayerAuto")}});
}

}  // namespace qel
