/*
 * Asks the server side to compare the player's team with that of `rid`, then opens the popup with
 * the answer and the request, which the popup needs to ask again later.
 */
#include "qel/gameplay/playerinfo/CombatCompareSystem.h"
#include "protocol/playerinfo.h"
#include "qel/base/Service.h"
#include "qel/gameplay/playerinfo/api.h"

namespace qel {

using namespace protocol::playerinfo;

void CombatCompareSystem::requestCombatCmpData(const std::string& type, const std::string& rid, const Value& extra) {
  const Rival rival{.rid = rid, .type = type, .themeId = extra["themeId"].text()};
  get<Service>().ask(kCompareTeams, rival, [this, rival](const Comparison& compared) {
    popup(kCombatCompareView, {writeFields(compared), rival});
  });
}

}  // namespace qel
