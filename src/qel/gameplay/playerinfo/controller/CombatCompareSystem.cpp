#include "qel/gameplay/playerinfo/CombatCompareSystem.h"
#include "qel/gameplay/playerinfo/api.h"
#include "qel/gameplay/playerinfo/service/PlayerInfoService.h"

namespace qel {

using namespace protocol::playerinfo;

void CombatCompareSystem::requestCombatCmpData(const std::string& type, const std::string& rid) {
  get<PlayerInfoService>().ask(kCompareTeams, Value::map({{"rid", rid}, {"type", type}}),
                               [this](const Value& data) { popup(kCombatCompareView, {data}); });
}

}  // namespace qel
