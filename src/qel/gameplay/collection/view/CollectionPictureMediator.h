#pragma once

#include <string>

#include "qel/gameplay/collection/view/CollectionPage.h"

namespace qel {

/// The page with photographs of the player's heroes, team by team. A missing hero has a hole in place of a photograph,
/// filled as far as the player has the hero's pieces. It looks like two open pages of a book, with three teams on each.
class CollectionPictureMediator : public CollectionPage {
 public:
  using CollectionPage::CollectionPage;
  void setupView();
  void refreshView() override;
  void setTableViewOffset() override;
  void playAppearAnim() override;

 private:
  static constexpr int kTeamsPerPage = 3, kTeamsPerPair = 2 * kTeamsPerPage;
  /// How many pairs of pages the book has.
  int pagePairs() const;
  /// The first pair of pages with a red point, from 0; 0 also when there is none.
  int pairWithRedPoint() const;
  void turn(int by);
  void showPagePair();
  void showHero(Node& cell, const std::string& heroId);

  // The visible pair of pages, from 0.
  int _pagePair = 0;
};

}  // namespace qel
