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

/// A chapter of the campaign: the way through its scenery, its stars, and the next fight.
class StageMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const OpenStage& data);
  void adjustLayout(const ViewFrame& frame) override;
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  Value linkParameters() const override;

 private:
  // What to show and open when the map has no next fight.
  struct Elsewhere {
    std::string name, words, button;
    Route way = {};
  };
  std::optional<Elsewhere> elsewhere() const;

  void showMap();
  void refresh();
  void tell();
  void greetHeroes();
  void tellNewBadges();
  void refreshNext();
  void addBoxes();
  void addButtons();
  void refreshBoxes();
  bool hasSomethingBeyond(int way) const;
  void openMap(const BaseStageMap& map);
  void openStage(std::string_view type);
  void onClickPoint(const BaseStagePoint& point);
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
  std::optional<Elsewhere> _elsewhere;
  // Nothing but the map is on the screen.
  bool _isFree = false;
  // Worked out only when the player comes to the map or `_advised` changes, because it takes long.
  std::optional<GrowthTip> _tip;
  // What `_tip` was worked out for: the point, the player's level and stamina, which sweeps turn into items.
  std::tuple<const BaseStagePoint*, int, std::int64_t> _advised;
};

}  // namespace qel
