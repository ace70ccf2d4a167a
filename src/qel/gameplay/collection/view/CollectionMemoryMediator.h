#pragma once

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The page of story scenes that can be watched again. Each makes all heroes stronger when it is watched first.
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
