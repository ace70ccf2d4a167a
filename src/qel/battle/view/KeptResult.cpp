#include "qel/battle/view/KeptResult.h"

#include "common/Json.h"
#include "qel/base/Client.h"
#include "qel/base/GameServerAgent.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

/// On another server the player may have the same id, but was created there at another time.
std::string KeptResult::keyWithCreateTime() const {
  return _note + "@" + std::to_string(_client.world().get<Player>().getCreateTime());
}

std::string KeptResult::kept() const {
  const LocalStorage notes = notesOf(_client);
  return notes.text(keyWithCreateTime(), notes.text(_note));
}

void KeptResult::report(const Value& params, Service::Answered answered, Service::Failed failed) {
  notesOf(_client).set(keyWithCreateTime(), writeJson(params));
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

Value KeptResult::unreported() const {
  const bool online = _client.gameServer().link().state() == GameLink::State::Open;
  if (_reporting || !online || _client.world().get<Player>().getRid().empty()) return {};
  const std::string result = kept();
  return result.empty() ? Value() : parseJson(result).value;
}

void KeptResult::forget(const Value& params) {
  if (kept() != writeJson(params)) return;
  LocalStorage notes = notesOf(_client);
  // A result that an earlier version has kept stays for the player's other servers. An empty note marks it as done on
  // this one.
  notes.text(_note).empty() ? notes.erase(keyWithCreateTime()) : notes.set(keyWithCreateTime(), "");
}

}  // namespace qel
