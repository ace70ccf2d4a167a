#include "qel/battle/view/KeptResult.h"

#include "common/Json.h"
#include "qel/base/Client.h"
#include "qel/base/GameServerAgent.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

void KeptResult::report(const Value& params, Service::Answered answered, Service::Failed failed) {
  notesOf(_client).set(_note, writeJson(params));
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
  const std::string kept = notesOf(_client).text(_note);
  return kept.empty() ? Value() : parseJson(kept).value;
}

void KeptResult::forget(const Value& params) {
  if (notesOf(_client).text(_note) == writeJson(params)) notesOf(_client).erase(_note);
}

}  // namespace qel
