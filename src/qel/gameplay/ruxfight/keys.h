#pragma once

#include <map>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlayer.h"

/// The screens and events of Top Billing.
namespace qel {

/// What the tournament's screen shows: what goes on now, the player's own fights, or everybody's results.
enum class RuxViewType { kMain = 1, kMyMatch = 2, kReport = 3 };

struct ShowRuxFight {
  RuxViewType tab = RuxViewType::kMain;
  FIELDS(tab)
};
inline constexpr View<ShowRuxFight> kRuxFightMainView{"RuxFightMainView"};

// --- pages of that screen
/// The page for the present stage of the tournament.
inline constexpr View<> kRuxFightMainMatchView{"RuxFightMainMatchView"};
inline constexpr View<> kRuxFightApplyView{"RuxFightApplyView"};
inline constexpr View<> kRuxFightFristView{"RuxFightFristView"};
inline constexpr View<> kRuxFightFinalView{"RuxFightFinalView"};
inline constexpr View<> kRuxFightShowView{"RuxFightShowView"};
inline constexpr View<> kRuxFightTeamView{"RuxFightTeamView"};

/// Bets on the players of the tournament.
inline constexpr View<> kRuxFightGuessView{"RuxFightGuessView"};
/// The player chooses his heroes for each round.
struct ArrangeRux {
  // The round that is shown first; 0 for the next round.
  int round = 0;
  FIELDS(round)
};
inline constexpr Popup<ArrangeRux> kRuxFightEmbattleView{"RuxFightEmbattleView"};
/// The popup for players who have too few heroes to take part.
inline constexpr Popup<> kRuxFightNoHeroView{"RuxFightNoHeroView"};
/// The fights of the last tournament that are worth seeing.
inline constexpr Popup<> kRuxFightReportView{"RuxFightReportView"};

/// A player with his teams: those of the first ten rounds, or those of the last three.
struct ShowRuxPlayer {
  RuxFightPlayer ruxPlayer;
  bool isMe = false;
  FIELDS(ruxPlayer, isMe)
};
inline constexpr Popup<ShowRuxPlayer> kRuxFristPlayInfoView{"RuxFristPlayInfoView"};
inline constexpr Popup<ShowRuxPlayer> kRuxFinalPlayInfoView{"RuxFinalPlayInfoView"};

/// The rewards from all boxes that were opened at once, by round.
struct RuxBoxes {
  std::map<std::string, Rewards> serverData;
  FIELDS(serverData)
};
inline constexpr Popup<RuxBoxes> kRuxFightOnekeyRewardView{"RuxFightOnekeyRewardView"};

inline constexpr Event<> EVT_RUXFIGHT_APPLY_SUCC{"EVT_RUXFIGHT_APPLY_SUCC"};
/// The player's teams or boxes have changed.
inline constexpr Event<> EVT_RUXFIGHT_TEAMUP_SUCC{"EVT_RUXFIGHT_TEAMUP_SUCC"};
/// The client has got a newer state of the tournament.
inline constexpr Event<> EVT_RUXFIGHT_UPDATEMATCH_SUCC{"EVT_RUXFIGHT_UPDATEMATCH_SUCC"};
inline constexpr Event<> EVT_RUXFIGHT_TOURINFO_SUCC{"EVT_RUXFIGHT_TOURINFO_SUCC"};
inline constexpr Event<> EVT_RUXFIGHT_REFRESH_ENEMY_SUC{"EVT_RUXFIGHT_REFRESH_ENEMY_SUC"};
inline constexpr Event<> EVT_RUXFIGHT_REQUESTDATA_SUCC{"EVT_RUXFIGHT_REQUESTDATA_SUCC"};
/// One box was opened.
inline constexpr Event<Rewards> EVT_RUXFIGHT_GETREWARD_SUCC{"EVT_RUXFIGHT_GETREWARD_SUCC"};
/// A new day: the state of the last tournament is gone.
inline constexpr Event<> EVT_RUXFIGHT_RESET{"EVT_RUXFIGHT_RESET"};

}  // namespace qel
