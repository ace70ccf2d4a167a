#include "qel/gameplay/playerinfo/CombatCompareSystem.h"
#include "qel/gameplay/playerinfo/api.h"
#include "qel/gameplay/playerinfo/service/PlayerInfoService.h"

namespace qel {

using namespace protocol::playerinfo;

void CombatCompareSystem::requestCombatCmpData(const std::string& type, const std::string& rid, const Value& extra) {
  get<PlayerInfoService>().ask(
      kCompareTeams, {.rid = rid, .type = type, .themeId = extra["themeId"].text()},
      [this](const Comparison& compared) { popup(kCombatCompareView, {writeFields(compared)}); });
}

}  // namespace qel
