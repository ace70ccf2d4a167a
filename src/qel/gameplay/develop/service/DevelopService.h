#pragma once

#include <functional>

#include "protocol/develop.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of everything a player develops. protocol/develop.h says what each takes and gives.
class DevelopService : public Service {
 public:
  using Service::Service;

  /// `accepted` gets the answer's data once the change has reached all models. `failed` runs when the server refuses or
  /// can't be reached; the player has been told by then.
  void request(int opcode, Value params, std::function<void(const Value& data)> accepted = {},
               std::function<void()> failed = {}, Waiting waiting = Waiting::Shown) {
    auto answered = [accepted = std::move(accepted), failed](const Value& answer) {
      if (succeeded(answer)) {
        if (accepted) accepted(answer["data"]);
      } else if (failed) {
        failed();
      }
    };
    send(opcode, std::move(params), std::move(answered), failed, waiting);
  }
};

}  // namespace qel
