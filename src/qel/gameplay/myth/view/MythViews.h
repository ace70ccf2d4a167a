#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/myth.h"
#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The screens that only the Moth Map itself opens.
namespace qel {

/// The map of a run.
struct OpenMythMain {
  // The run has just begun.
  bool bNewGame = false;
  // The team's portraits appear one after another.
  bool goGame = false;
  // The run began on a higher floor, with Moth Dust for the skipped ones.
  bool bFromSweep = false;
  // Going back leads to the screen with the maps.
  bool isBackEntrance = false;
  // The player comes from a fight, after which all fighters may be defeated.
  bool showLose = false;
  FIELDS(bNewGame, goGame, bFromSweep, isBackEntrance, showLose)
};
inline constexpr View<OpenMythMain> kMythMainView{"mythMainView"};

/// The popup before a fight. `index` chooses one of several parties.
struct OpenMythFight {
  int pos = 0;
  int index = 1;
  FIELDS(pos, index)
};
inline constexpr Popup<OpenMythFight> kMythSingleBattleView{"mythSingleBattleView"};

/// The screen to arrange the team. With a callback it also shows the enemies, and can start the battle.
struct MythEmbattle {
  // {stageId, enemyStatus}
  Value enemyData;
  // {combat, score, perks, coin} of the enemies; null hides all of them.
  Value robotInfo;
  std::function<void(const std::map<int, std::string>& pos)> battleCallback;
  FIELDS(enemyData, robotInfo)
};
inline constexpr View<MythEmbattle> kMythEmbattleView{"mythEmbattleView"};

/// After a lost fight: the enemies that are left. enemyHpRate is the share of their health, from 0 to 1.
struct MythAccount {
  int enemyCount = 0;
  double enemyHpRate = 0;
  std::function<void()> closeCallback;
};
inline constexpr Popup<MythAccount> kMythBattleAccountView{"mythBattleAccountView"};

/// A choice on a cell of the map. `choose` gets the chosen place, from 1.
struct MythChoice {
  int pos = 0;
  std::function<void(int place)> choose;
  FIELDS(pos)
};
inline constexpr Popup<MythChoice> kMythChooseHeroView{"mythChooseHeroView"};
inline constexpr Popup<MythChoice> kMythChooseEnemyView{"mythChooseEnemyView"};
inline constexpr Popup<MythChoice> kMythGetRewardBoxView{"mythGetRewardBoxView"};

struct MythHeroInfo {
  // A row of "MythEnemy"
  std::string heroId;
  // Hides the button that invites the hero.
  bool bNotRecruit = false;
  // The text of a button for something else than an invitation. A tap on it sends EVT_MYTH_CHOOSE_HERO_INDEX.
  std::string move;
  // The hero's combat value now; 0 when it is unknown.
  double combat = 0;
  FIELDS(heroId, bNotRecruit, move, combat)
};
inline constexpr Popup<MythHeroInfo> kMythChooseHeroInfoView{"mythChooseHeroInfoView"};

inline constexpr Popup<> kMythChooseReviveView{"mythChooseReviveView"};
struct MythRevive {
  // How many heroes may be chosen.
  int reviveNum = 3;
  // The entry in "Myth_ReviveConfig", from 1.
  int type = 1;
  // In diamonds.
  std::int64_t price = 0;
  FIELDS(reviveNum, type, price)
};
inline constexpr Popup<MythRevive> kMythReviveView{"mythReviveView"};

/// The result of a run. With bKeep the popup first asks whether the run shall end.
struct MythResult {
  bool bKeep = true;
  bool win = false;
  int floor = 0;
  double kill = 0;
  Rewards rewards;
  std::string mapId;
  FIELDS(bKeep, win, floor, kill, rewards, mapId)

  static MythResult of(const protocol::myth::RunResult& home) {
    return {false, home.win, home.floor, static_cast<double>(home.kill), home.rewards.read(), home.mapId};
  }
};
inline constexpr Popup<MythResult> kMythWinGame{"mythWinGame"};
inline constexpr Popup<MythResult> kMythResultView{"mythResultView"};

/// A question with two answers. Effects on the map wait until it is closed.
struct MythNotice {
  std::string title;
  std::string showStr;
  std::string surBtnName, cancelBtnName;
  std::function<void()> sureBtnCallback, cancelBtnCallback;
  bool bHideClose = false;
  // The close button doesn't call cancelBtnCallback.
  bool bBackBtnClose = false;
  // Stays until the player can pay for a revive.
  bool bKeep = false;
  FIELDS(title, showStr, surBtnName, cancelBtnName, bHideClose, bBackBtnClose, bKeep)
};
inline constexpr Popup<MythNotice> kMythCommonNoticeView{"mythCommonNoticeView"};

inline constexpr View<> kMythGrowView{"mythGrowView"};
inline constexpr Popup<> kMythBuyPerksView{"mythBuyPerksView"};
inline constexpr Popup<> kMythBagView{"mythBagView"};
inline constexpr Popup<> kMythRuleView{"mythRuleView"};

/// The screen with the achievements. Tab 1 is for all maps together, tab n + 1 for the n-th map.
struct MythAchieve {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr View<MythAchieve> kMythAchieveMainView{"mythAchieveMainView"};

/// The popup with the rewards for the achievements of a map, or of all maps.
struct MythDpReward {
  std::string title;
  // The hero who stands beside the rewards.
  std::string showModel;
  // "" for all maps together.
  std::string mapId;
  FIELDS(title, showModel, mapId)
};
inline constexpr Popup<MythDpReward> kMythDpRewardView{"mythDpRewardView"};

/// Achievements that were completed on skipped floors: rows of "MythDPTask".
struct MythShownAchievements {
  std::vector<std::string> finds;
  FIELDS(finds)
};
inline constexpr Popup<MythShownAchievements> kMythShowDpAchieveView{"mythShowDpAchieveView"};

}  // namespace qel
