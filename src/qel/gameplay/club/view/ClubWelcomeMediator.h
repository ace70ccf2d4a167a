#pragma once

#include "protocol/club.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// With which words the club greets whoever comes in: one of ours, or the leader's own.
class ClubWelcomeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void choose(const protocol::club::Welcome& words);
};

}  // namespace qel
