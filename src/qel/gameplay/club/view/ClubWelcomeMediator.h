#pragma once

#include "protocol/club.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The club's greeting for new members: a ready one, or the owner's own words.
class ClubWelcomeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void choose(const protocol::club::Welcome& words);
};

}  // namespace qel
