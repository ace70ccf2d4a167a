#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/strong/api.h"

namespace qel {

/// The main screen of the advice: three cards with what would help most now, four buttons to other ways, and the
/// player's combat value.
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
