#include "qel/battle/view/KeptResult.h"

#include "common/Json.h"
#include "qel/base/Client.h"
#include "qel/base/GameServerAgent.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

std::string KeptResult::place() const { return _client.roleId() + "_" + _name; }

void KeptResult::report(const Value& params, Service::Answered answered, Service::Failed failed) {
  _client.storage().set(place(), writeJson(params));
  _reporting = true;
  _send(params, bind([this, answered = std::move(answered)](const Value& answer) {
          _reporting = false;
          answered(answer);
        }),
        bind([this, failed = std::move(failed)] {
          _reporting = false;
          if (failed) failed();
        }));
}

Value KeptResult::left() const {
  const bool online = _client.gameServer().link().state() == GameLink::State::Open;
  if (_reporting || !online || _client.world().get<Player>().getRid().empty()) return {};
  const std::string kept = _client.storage().text(place());
  return kept.empty() ? Value() : parseJson(kept).value;
}

void KeptResult::forget(const Value& params) {
  if (_client.storage().text(place()) == writeJson(params)) _client.storage().erase(place());
}

}  // namespace qel
