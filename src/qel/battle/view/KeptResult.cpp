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

void KeptResult::report(const Value& params, Service::Answered answered, Service::Failed failed) {
  keep(params);
  _reporting = true;
  _send(params, bind([this, kept = writeJson(params), answered = std::move(answered)](const Value& answer) {
          _reporting = false;
          if (_client.storage().text(place()) == kept) forget();  // not a newer one
          if (answered) answered(answer);
        }),
        bind([this, failed = std::move(failed)] {
          _reporting = false;
          if (failed) failed();
        }));
}

void KeptResult::sendLeft(Service::Answered answered) {
  if (_reporting) return;
  if (const Value params = left(); !params.isNull()) report(params, std::move(answered));
}

Value KeptResult::left() const {
  const bool online = _client.gameServer().link().state() == GameLink::State::Open;
  if (!online || _client.world().get<Player>().getRid().empty()) return {};
  const std::string kept = _client.storage().text(place());
  return kept.empty() ? Value() : parseJson(kept).value;
}

}  // namespace qel
