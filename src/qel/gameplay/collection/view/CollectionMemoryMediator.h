#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// Scenes of the play to be seen again. The first time makes all heroes stronger.
class CollectionMemoryMediator : public BaseViewMediator, public CollectionPage {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;
  void playAppearAnim() override;

 private:
  void watch(const std::string& memoryId);
};

}  // namespace qel
