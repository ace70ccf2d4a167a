#pragma once

#include <functional>

#include "common/Value.h"
#include "protocol/ResultCode.h"
#include "qel/base/Actor.h"

namespace qel {

/// The way to ask the game server for something; each feature has a service of its own, which also hears its pushes:
///
///   get<MailboxService>().ask(kReadMail, Value::map({{"mailId", id}}), bind([this](const Value& data) { show(data);
///   }));
///
/// Whoever may be gone when the answer comes binds its callbacks. What an answer changes in the player's data is in
/// place before they run, and tips for refusals and lost connections have been shown.
class Service : public Actor {
 public:
  using Answered = std::function<void(const Value& answer)>;
  using Failed = std::function<void()>;
  enum class Waiting { Shown, Hidden };

  using Actor::Actor;

  /// `accepted` gets the answer's data. `failed` runs when the server refuses or can't be reached.
  void ask(int opcode, Value params, std::function<void(const Value& data)> accepted = {}, Failed failed = {},
           Waiting waiting = Waiting::Shown);
  /// For those who have to know why: `answered` gets every answer as it came, also a refusal; `failed` runs when there
  /// was none.
  void send(int opcode, Value params, Answered answered = {}, Failed failed = {}, Waiting waiting = Waiting::Shown);
  static bool succeeded(const Value& answer) { return answer["resCode"].integer() == GS_SUCCESS; }

 protected:
  /// For what lasts no longer than a moment, such as a tap in a live fight: no answer, and never sent again.
  void tell(int op, const Value& said);
  /// The push's changes to the player's data are in place before the handler runs.
  void onPush(int op, Answered handler);

 private:
  void handleAnswer(int opcode, std::string_view body, const Answered& answered, const Failed& failed);
};

}  // namespace qel
