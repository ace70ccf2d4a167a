#pragma once

#include <string>

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The album: photographs of the player's heroes, and holes for the missing ones, filled as far as he has their pieces.
/// Two pages with three teams each are visible at once.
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

  // The visible pair of pages, from 0.
  int _spread = 0;
};

}  // namespace qel
