#pragma once

#include <map>
#include <string>

#include "qel/gameplay/artifact/view/ArtifactPage.h"

namespace qel {

class ArtifactAttrShowWidget;
class GrowthCostsWidget;

/// The page on which an artifact grows: its points, the progress in its stage, and a card that tells what the next step
/// costs and brings. Points are raised here; artifacts that grow by choice or by luck open a popup for that.
class ArtifactDevelopMediator : public ArtifactPage {
 public:
  using ArtifactPage::ArtifactPage;
  void setupView();
  void refreshView() override;

 private:
  /// What the button does next.
  enum class Next { Point, Choice, Action, Coat, Nothing };
  Next next() const;
  void layTable();
  void addThread(Node& table, Vec2 from, Vec2 to);
  void select(const std::string& pointId);
  void showPoints();
  void showResearch();
  void showCard();
  void showPointCard(const ArtifactPoint& point);
  std::string heldPoint() const;
  void onClickUp();
  void onClickGift();
  void showCombat();
  void onRisen(const ArtifactPointRaised& raised);
  void note(const char* control);
  std::string coat() const;

  // The artifact and the stage that the page shows.
  std::string _shown;
  int _shownStage = 0;
  // The id of the point on the card; "" while the card shows the sums of all points.
  std::string _selected;
  // The selected point when the player last touched the button.
  std::string _held;
  std::map<std::string, Node*> _points;
  ArtifactAttrShowWidget* _sums = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
