#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubArenaSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// Sports day: eight pennants on a line, and three blackboards. The lit one is where a victory helps the club most.
class ClubArenaMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override { _system.requestGetMainInfo(); }
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void showClubs();
  void addTheme(const ClubArenaThemeRecord& theme);
  void showTime();
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  std::string _chosen;  // theme
};

/// Whom the player may fight in a theme.
class ClubArenaRivalsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfClubArenaTheme& data);

 private:
  void refresh();
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  std::string _theme;
  std::vector<ClubArenaThemeRecord::Rival> _rivals;
};

/// Who fights in a theme: only those whom its rule allows.
class ClubArenaTeamMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfClubArenaTheme& data);

 private:
  void refresh();
  void toggle(int row);
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  std::string _theme;
  std::vector<std::string> _heroes, _chosen;
  std::size_t _room = 0;
};

/// How the Derby works, and what its places bring.
class ClubArenaRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 protected:
  void addTitle(const char* key);
  void addText(const std::string& markup);
  /// Long lists grow while the player reads their beginning.
  void addSlowly(std::size_t count, std::function<void(std::size_t)> add);
  Node& addRewards(const std::string& rank, const Rewards& rewards);
  Node& rows();
  ClubArenaSystem& _system = get<ClubArenaSystem>();

 private:
  std::size_t _added = 0;
};

/// How the player's own points are made, and what they bring.
class ClubArenaSelfRuleMediator : public ClubArenaRuleMediator {
 public:
  using ClubArenaRuleMediator::ClubArenaRuleMediator;
  void enterWithData();

 private:
  void fill(const Value& details);
};

}  // namespace qel
