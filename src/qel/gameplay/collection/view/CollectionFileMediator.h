#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// The files of the schools: all of them, or one with its heroes, what each adds, and their birthdays.
class CollectionFileMediator : public BaseViewMediator, public CollectionPage {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;
  void playAppearAnim() override;

 private:
  void showAll();
  void showOne(const CollectionFile& file);
  std::string gives(const CollectionFile& file, int level) const;
};

}  // namespace qel
