#include "qel/gameplay/playerinfo/api.h"
#include "qel/gameplay/playerinfo/service/PlayerInfoService.h"

namespace qel {

using namespace protocol::playerinfo;

void CombatCompareSystem::requestCombatCmpData(const std::string& type, const std::string& rid) {
  get<PlayerInfoService>().request(kCompareTeams, Value::map({{"rid", rid}, {"type", type}}),
                                   [this](const Value& answer) {
                                     if (Service::succeeded(answer)) popup(kCombatCompareView, {answer["data"]});
                                   });
}

}  // namespace qel
