#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The tournament's screen. While the player fights in the first ten rounds, it shows his hero, that of his rival, and
/// a lamp for each round. At all other times it shows a page that is the same for everybody.
class RuxFightMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowRuxFight& data);
  void onBack() override;
  void resumeWithData(const Payload&) override {
    refresh();
    // Heroes may have grown meanwhile.
    _system.requestRefreshCurrVsInfo();
  }

 private:
  void showTab(RuxViewType tab);
  void refresh();
  void refreshButtons();
  void refreshOwnFight();
  void showSide(bool own, const std::string& name, const RuxTeam* team);
  void showLamps();
  void tick();
  void refreshWhenDue();
  /// When the tournament goes on next, in server seconds; 0 when nothing comes today any more.
  std::int64_t whenItGoesOn() const;
  void playAttack(const std::string& side);
  void onClickRound(int round);
  void onClickMain();
  bool showsOwnFight() const;
  std::string runningFight() const;
  std::string fightToWatch() const;

  RuxFightSystem& _system = get<RuxFightSystem>();
  RuxViewType _tab = RuxViewType::kMain;
  // The round that was shown last.
  int _round = 0;
  // When the server is asked for the new state of the tournament, in server seconds; 0 for never.
  std::int64_t _next = 0;
};

}  // namespace qel
