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

/// The screens of the Moth Map among themselves.
namespace qel {

struct OpenMythMain {
  // It was set out just now.
  bool bNewGame = false;
  // The company comes in one by one.
  bool goGame = false;
  // There is dust from floors that were passed over.
  bool bFromSweep = false;
  // Back leads to the sheets.
  bool isBackEntrance = false;
  // From a fight after which nobody may stand.
  bool showLose = false;
  FIELDS(bNewGame, goGame, bFromSweep, isBackEntrance, showLose)
};
inline constexpr View<OpenMythMain> kMythMainView{"mythMainView"};

/// Somebody stands in the way. `index` names one of several parties.
struct OpenMythFight {
  int pos = 0;
  int index = 1;
  FIELDS(pos, index)
};
inline constexpr Popup<OpenMythFight> kMythSingleBattleView{"mythSingleBattleView"};

/// The company takes its places. With a callback it does so opposite a party, and the battle begins there.
struct MythEmbattle {
  // {stageId, enemyStatus}
  Value enemyData;
  // {combat, score, perks, coin}: what they are worth; null shows none of them.
  Value robotInfo;
  std::function<void(const std::map<int, std::string>& pos)> battleCallback;
  FIELDS(enemyData, robotInfo)
};
inline constexpr View<MythEmbattle> kMythEmbattleView{"mythEmbattleView"};

/// A fight was lost, and this is what stands there still.
struct MythAccount {
  int enemyCount = 0;
  double enemyHpRate = 0;
  std::function<void()> closeCallback;
};
inline constexpr Popup<MythAccount> kMythBattleAccountView{"mythBattleAccountView"};

/// What lies on a patch and has to be chosen from. `choose` gets the place, from 1.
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
  bool bNotRecruit = false;
  // What the button does in place of the invitation, in words; whoever opened it hears EVT_MYTH_CHOOSE_HERO_INDEX.
  std::string move;
  // As he would fight now; 0 where nobody knows.
  double combat = 0;
  FIELDS(heroId, bNotRecruit, move, combat)
};
inline constexpr Popup<MythHeroInfo> kMythChooseHeroInfoView{"mythChooseHeroInfoView"};

inline constexpr Popup<> kMythChooseReviveView{"mythChooseReviveView"};
struct MythRevive {
  int reviveNum = 3;
  int type = 1;
  // In Prisms
  std::int64_t price = 0;
  FIELDS(reviveNum, type, price)
};
inline constexpr Popup<MythRevive> kMythReviveView{"mythReviveView"};

/// How a run has ended; or with bKeep, and when nothing is told, whether it shall end now.
struct MythResult {
  bool bKeep = true;
  bool win = false;
  int floor = 0;
  double kill = 0;
  Rewards rewards;
  std::string mapId;
  FIELDS(bKeep, win, floor, kill, rewards, mapId)

  static MythResult of(const protocol::myth::Home& home) {
    return {false, home.win, home.floor, static_cast<double>(home.kill), home.rewards.read(), home.mapId};
  }
};
inline constexpr Popup<MythResult> kMythWinGame{"mythWinGame"};
inline constexpr Popup<MythResult> kMythResultView{"mythResultView"};

/// A question with two answers. Whatever closes it lets the map go on.
struct MythNotice {
  std::string title;
  std::string showStr;
  std::string surBtnName, cancelBtnName;
  std::function<void()> sureBtnCallback, cancelBtnCallback;
  bool bHideClose = false;
  // Its cross asks nobody.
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

/// What was found out: tab 1 is all maps, tab n + 1 the n-th of them.
struct MythAchieve {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr View<MythAchieve> kMythAchieveMainView{"mythAchieveMainView"};

/// The prizes for the finds of a map, or of all of them.
struct MythDpReward {
  std::string title;
  // Who stands beside them.
  std::string showModel;
  std::string mapId;
  FIELDS(title, showModel, mapId)
};
inline constexpr Popup<MythDpReward> kMythDpRewardView{"mythDpRewardView"};

/// Finds that were completed on floors passed over, one after the other: rows of "MythDPTask".
struct MythShownFinds {
  std::vector<std::string> finds;
  FIELDS(finds)
};
inline constexpr Popup<MythShownFinds> kMythShowDpAchieveView{"mythShowDpAchieveView"};

}  // namespace qel
