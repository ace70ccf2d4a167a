#pragma once

#include <functional>

#include "common/Value.h"
#include "protocol/ResultCode.h"
#include "qel/base/Actor.h"

namespace qel {

/// Base of the request services, one method a request:
///
///   void requestSell(const std::string& item, int count, Answered answered) {
///     send(10301, Value::map({{"id", item}, {"count", count}}), std::move(answered));
///   }
///
/// An answer's changes to the player's data are in place before `answered` runs; it runs for every answer, so it tests
/// answer["resCode"] (succeeded() does). Tips for refusals and lost connections are shown already.
class Service : public Actor {
 public:
  using Answered = std::function<void(const Value& answer)>;
  using Failed = std::function<void()>;
  enum class Waiting { Shown, Hidden };

  using Actor::Actor;
  static bool succeeded(const Value& answer) { return answer["resCode"].integer() == GS_SUCCESS; }

 protected:
  /// `failed` runs when no answer came, so that nothing waits for ever. Callers whose screen may be gone by then hand
  /// over bound callbacks: bind([this](const Value& answer) { ... }).
  void send(int opcode, Value params, Answered answered = {}, Failed failed = {}, Waiting waiting = Waiting::Shown);
  /// For what lasts no longer than a moment, such as a tap in a live fight: no answer, and never sent again.
  void tell(int op, const Value& said);
  /// The push's changes to the player's data are in place before the handler runs.
  void onPush(int op, Answered handler);

 private:
  void handleAnswer(int opcode, std::string_view body, const Answered& answered, const Failed& failed);
};

}  // namespace qel
