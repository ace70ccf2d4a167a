#pragma once

#include "protocol/mailbox.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the mailbox. protocol/mailbox.h says what each takes and gives.
class MailboxService : public Service {
 public:
  using Service::Service;
  void request(protocol::mailbox::Opcode opcode, Value params, Answered answered, Waiting waiting = Waiting::Shown) {
    send(opcode, std::move(params), std::move(answered), {}, waiting);
  }
  void listenNewMail(Answered arrived) { onPush(protocol::mailbox::kPushMail, std::move(arrived)); }
};

}  // namespace qel
