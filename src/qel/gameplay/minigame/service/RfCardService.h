#pragma once

#include "protocol/pairs.h"
#include "qel/base/Service.h"

namespace qel {

/// Sends the requests of the game Pairs.
class RfCardService : public Service {
 public:
  using Service::Service;
  void requestRfCardReward(const std::string& cardType, Answered answered) {
    send(protocol::pairs::kPick, {.cardType = cardType}, std::move(answered));
  }
};

}  // namespace qel
