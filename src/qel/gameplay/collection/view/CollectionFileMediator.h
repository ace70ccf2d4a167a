#pragma once

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The page of the sects' files. Shows them all, or one of them with its heroes, their experience and their birthdays.
class CollectionFileMediator : public CollectionPage {
 public:
  using CollectionPage::CollectionPage;
  void setupView();
  void refreshView() override;
  void playAppearAnim() override;

 private:
  void showAll();
  void showOne(const CollectionFile& file);
  std::string effectText(const CollectionFile& file, int level) const;
};

}  // namespace qel
