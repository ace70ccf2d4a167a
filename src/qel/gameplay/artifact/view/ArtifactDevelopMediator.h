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
  enum class Next { Point, Choice, Action, Stage, Nothing };
  Next next() const;
  void showLayout();
  void addLine(Node& table, Vec2 from, Vec2 to);
  void select(const std::string& pointId);
  void showPoints();
  void showResearch();
  void showDetail();
  void showPointDetail(const ArtifactPoint& point);
  std::string pointWhileHeld() const;
  void onClickUp();
  void onClickReward();
  void showCombat();
  void onRisen(const ArtifactPointRaised& raised);
  void sendStatistic(const char* control);
  std::string stageName() const;

  // The artifact and the stage that the page shows.
  std::string _shown;
  int _shownStage = 0;
  // The id of the point on the card; "" while the card shows the sums of all points.
  std::string _selected;
  // The artifact and the selected point when the player last touched the button.
  std::pair<std::string, std::string> _atTouch;
  std::map<std::string, Node*> _points;
  ArtifactAttrShowWidget* _sums = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
