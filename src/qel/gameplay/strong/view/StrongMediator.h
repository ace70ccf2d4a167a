#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/strong/api.h"

namespace qel {

/// What would help most now, on three cards; four ways to more; and how strong the player is.
class StrongMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  void refresh();
  void fillCard(Node& card, const BeStrongItem& item, int place);
};

}  // namespace qel
