#pragma once

#include "protocol/mailbox.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the mailbox. protocol/mailbox.h says what each takes and gives.
class MailboxService : public Service {
 public:
  using Service::Service;
  void listenNewMail(Answered arrived) { onPush(protocol::mailbox::kPushMail, std::move(arrived)); }
};

}  // namespace qel
