#pragma once

#include "protocol/club.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The leader chooses the club's greeting for new members: a ready one, or his own words.
class ClubWelcomeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void choose(const protocol::club::Welcome& words);
};

}  // namespace qel
