#pragma once

#include <functional>

#include "common/Value.h"
#include "protocol/Ask.h"
#include "protocol/ResultCode.h"
#include "qel/base/Actor.h"

namespace qel {

/// Asks the game server for something. A feature that hears pushes has a class of its own, derived from this one:
///
///   get<MailboxService>().ask(kReadMail, {.mailId = id}, bind([this](const ReadLetter& data) { show(data.mails); }));
///
/// An object that may be gone when the answer comes binds its callbacks. What an answer changes in the player's data is
/// in place before they run, and tips for refusals and lost connections have been shown.
class Service : public Actor {
 public:
  using Answered = std::function<void(const Value& answer)>;
  using Failed = std::function<void()>;
  /// Whether the player has to wait for the answer and can't tap: Shown always, Late once it is overdue, Hidden never.
  enum class Waiting { Shown, Late, Hidden };

  using Actor::Actor;

  /// Sends the parameters that the Ask names. `accepted` gets the reply that the Ask names.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> accepted = {}, Failed failed = {},
           Waiting waiting = Waiting::Shown) {
    std::function<void(const Value&)> read;
    if (accepted) read = [accepted = std::move(accepted)](const Value& data) { accepted(readFields<Reply>(data)); };
    this->ask(ask.opcode, writePresent(params), std::move(read), std::move(failed), waiting);
  }
  /// `accepted` gets the answer's data. `failed` runs when the server refuses or can't be reached.
  void ask(int opcode, Value params, std::function<void(const Value& data)> accepted = {}, Failed failed = {},
           Waiting waiting = Waiting::Shown);
  /// For callers that need the reason of a refusal: `answered` gets every answer, `failed` runs when there was none.
  void send(int opcode, Value params, Answered answered = {}, Failed failed = {}, Waiting waiting = Waiting::Shown);
  template <class Params, class Reply>
  void send(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params, Answered answered = {},
            Failed failed = {}, Waiting waiting = Waiting::Shown) {
    send(ask.opcode, writePresent(params), std::move(answered), std::move(failed), waiting);
  }
  static bool succeeded(const Value& answer) { return answer["resCode"].integer() == GS_SUCCESS; }

 protected:
  /// Sends what is useless a moment later, such as a tap in a live fight: it is neither answered nor repeated when
  /// lost.
  void tell(int op, const Value& said);
  /// The push's changes to the player's data are in place before the handler runs.
  void onPush(int op, Answered handler);
  template <class Data>
  void onPush(const Push<Data>& push, std::type_identity_t<std::function<void(const Data&)>> handler) {
    onPush(push.opcode, [handler = std::move(handler)](const Value& data) { handler(readFields<Data>(data)); });
  }

 private:
  void handleAnswer(int opcode, std::string_view body, const Answered& answered, const Failed& failed);
};

}  // namespace qel
