#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

class PagedList;

/// The Giant comes up through the trap, as tall as he is healthy. A thread leads from his head to the mark on the chart,
/// and the parcels above it can be taken.
class ClubBossMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowClubBoss& data);
  void resumeWithData(const Payload&) override;
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh(const ClubBossNews& news);
  void showGiant();
  void sink(bool animated);
  void showBoxes();
  void showRace();
  void showHits();
  void openBox(int index);
  void openPoint(const std::string& pointId);
  void openTeam();
  const ClubBoss& boss() const { return _system.getClubBoss(); }
  ClubBossSystem& _system = get<ClubBossSystem>();
  std::string _shown;  // the Giant who stands there
};

/// Below the stage: everybody has hung a sandbag on the lift, as heavy as the damage; beside it what lies ready.
class ClubBossPointDetailMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossPointDetail& data);

 private:
  void refresh();
  void showBags();
  ClubBossSystem& _system = get<ClubBossSystem>();
  ClubBossPointDetail _data;
};

/// What a fight, or all fights at once, have taken off the Giant.
class ClubBossResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossResult& data);
  void onTouchMaskLayer() override { leave(); }

 private:
  void leave();
  ClubBossResult _data;
};

/// Who hits hardest, or which clubs were first.
class ClubBossRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossRank& data);

 private:
  void ask(int first, int last, std::function<void(std::optional<int>)> came);
  void fill(Node& row, const Value& entry);
  ClubBossSystem& _system = get<ClubBossSystem>();
  ClubBossRank _data;
  std::vector<Value> _rows;
  Value _own;
};

/// All that waits for the player.
class ClubBossGetRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  ClubBossSystem& _system = get<ClubBossSystem>();
  std::vector<ClubBossReward> _rewards;
};

}  // namespace qel
