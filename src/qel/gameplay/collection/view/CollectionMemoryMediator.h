#pragma once

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// Scenes of the play to be seen again. The first time makes all heroes stronger.
class CollectionMemoryMediator : public CollectionPage {
 public:
  using CollectionPage::CollectionPage;
  void setupView();
  void refreshView() override;
  void playAppearAnim() override;

 private:
  void watch(const std::string& memoryId);
};

}  // namespace qel
