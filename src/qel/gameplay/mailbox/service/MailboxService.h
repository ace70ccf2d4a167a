#pragma once

#include "protocol/mailbox.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the mailbox: protocol/mailbox.h.
class MailboxService : public Service {
 public:
  using Service::Service;
  void listenNewMail(std::function<void(const protocol::mailbox::Unread&)> arrived) {
    onPush(protocol::mailbox::kPushMail, std::move(arrived));
  }
};

}  // namespace qel
