#pragma once

#include <functional>
#include <optional>
#include <tuple>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStageMap;
class BaseStagePoint;
class HeroPresentWidget;
struct RewardBox;
class StageWayWidget;

/// A map of the campaign: its points on their scenery, its stars, and the next fight.
class StageMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const OpenStage& data);
  void adjustLayout(const ViewFrame& frame) override;
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  Value linkParameters() const override;

 private:
  /// What the map shows in place of the next fight, and what its button opens.
  struct Alternative {
    std::string name, words, button;
    Route way = {};
  };
  std::optional<Alternative> findAlternative() const;

  void showMap();
  void refresh();
  void showNews();
  void showNewHeroes();
  void tellNewBadges();
  void refreshNext();
  void addBoxes();
  void addButtons();
  void refreshBoxes();
  bool hasSomethingBeyond(int way) const;
  void openMap(const BaseStageMap& map);
  void openStage(std::string_view type);
  void onClickPoint(const BaseStagePoint& point, const WipeTarget& target = {});
  void openBox(const RewardBox& box, const std::function<void()>& take);
  void onClickPointBox(const BaseStagePoint& point);
  void onClickRunBox(const BaseStagePoint& point);
  void onClickStarBox(std::size_t place);
  void onClickDiamonds();
  void onClickFight();

  OpenStage _data;
  const BaseStageMap* _map = nullptr;
  HeroPresentWidget* _present = nullptr;
  StageWayWidget* _way = nullptr;
  std::optional<Alternative> _alternative;
  // Whether nothing covers the map.
  bool _isUncovered = false;
  // What would help the player most. Found anew only when the player comes to the map or when `_tipBasis` changes,
  // because that takes long.
  std::optional<GrowthTip> _tip;
  // What `_tip` depends on: the next point, and the player's level and stamina.
  std::tuple<const BaseStagePoint*, int, std::int64_t> _tipBasis;
};

}  // namespace qel
