#include "qel/battle/view/KeptResult.h"

#include "common/Json.h"
#include "qel/base/Client.h"
#include "qel/base/GameServerAgent.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

std::string KeptResult::place() const { return _client.roleId() + "_" + _name; }
void KeptResult::keep(const Value& params) { _client.storage().set(place(), writeJson(params)); }
void KeptResult::forget() { _client.storage().erase(place()); }

Value KeptResult::left() const {
  const bool online = _client.gameServer().link().state() == GameLink::State::Open;
  if (!online || _client.world().get<Player>().getRid().empty()) return {};
  const std::string kept = _client.storage().text(place());
  return kept.empty() ? Value() : parseJson(kept).value;
}

}  // namespace qel
