#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/battleguess/api.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"
#include "qel/utils/TabController.h"

namespace qel {

/// All fights of this run: to choose a side, and to watch what was fought.
inline constexpr View<OpenActivity> kBattleGuessReportView{"BattleGuessReportView"};
/// What right guesses bring.
inline constexpr View<OpenActivity> kBattleGuessRewardView{"BattleGuessRewardView"};
/// More Hunches, for diamonds.
inline constexpr View<OpenActivity> kBattleGuessBuyView{"BattleGuessBuyView"};
/// How much shall it be?
struct GuessOn {
  std::string activityId, battleId, rid;
  template <class F>
  void fields(F& f) {
    f("activityId", activityId), f("battleId", battleId), f("rid", rid);
  }
};
inline constexpr View<GuessOn> kBattleGuessBetView{"BattleGuessBetView"};

class BattleGuessSystem : public Actor {
 public:
  explicit BattleGuessSystem(Client& client);
  /// Asks for the stake, unless the player has said something of that fight before.
  void choose(const BattleGuessActivity& activity, const BattleGuessRecord& battle, const BattleGuessPlayer& side);
  /// Shows a fight. The list of fights is open again afterwards.
  void watch(const std::string& activityId, const BattleGuessRecord& battle);
  /// Whether the main screen is to open that list. Once.
  bool takeEnterReport() { return std::exchange(_enterReport, false); }

 private:
  void enterBattle(const std::string& activityId, const std::string& sceneType, const Value& report);
  bool _enterReport = false;
};

class BattleGuessMainMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  std::string getBackdrop() const override { return {}; }
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override;
  void showScale(Node& scale, const BattleGuessRecord& battle);
  void showYesterday();
  void onClickSide(const std::string& battleId, bool attacker);
  const BattleGuessActivity& guessing() const { return activityAs<BattleGuessActivity>(); }
  std::vector<Node*> _scales;
};

class BattleGuessReportMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override {}
  void fillRow(Node& row, const BattleGuessRecord& battle);
  const BattleGuessActivity& guessing() const { return activityAs<BattleGuessActivity>(); }
  const BattleGuessRecord* at(int row) const;
  std::vector<std::string> _battles;  // as they were on entering
};

/// Base of the popups, which close with their activity and with each new day.
class BattleGuessPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  /// Null, and closed, when it is over.
  const BattleGuessActivity* begin(const std::string& activityId);
};

class BattleGuessBetMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const GuessOn& data);

 private:
  void onClickSay();
  int stake() const;
  GuessOn _data;
  TabController* _stakes = nullptr;
};

class BattleGuessRewardMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const OpenActivity& data);
};

class BattleGuessBuyMediator : public BattleGuessPopup {
 public:
  using BattleGuessPopup::BattleGuessPopup;
  void enterWithData(const OpenActivity& data);

 private:
  void onClickBuy();
  std::string _id;
};

}  // namespace qel
