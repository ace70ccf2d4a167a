#pragma once

#include <string>

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The album: photographs of those who are here, holes where the others were cut out, and how full each hole is. Three
/// teams stand on a page, and pages turn.
class CollectionPictureMediator : public CollectionPage {
 public:
  using CollectionPage::CollectionPage;
  void setupView();
  void refreshView() override;
  void setTableViewOffset() override;
  void playAppearAnim() override;

 private:
  static constexpr int kTeamsOnAPage = 3, kTeamsInSight = 2 * kTeamsOnAPage;
  int spreads() const;
  int spreadWithNews() const;
  void turn(int by);
  void showSpread();
  void showHero(Node& cell, const std::string& heroId);

  int _spread = 0;
};

}  // namespace qel
