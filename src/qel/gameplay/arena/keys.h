#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/arena/model/ArenaKind.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The screens and events of the arenas.
namespace qel {

/// Where a fight on the screen comes from, and so where it leads.
enum class ArenaBattleFrom { kArenaChallenge = 1, kArenaReport = 2, kBattleGuess = 3 };

/// All contests, a door each. Features add theirs to ContestDoors.
inline constexpr View<> kArenaEntranceView{"ArenaEntranceView"};

/// Rivals on their steps, the own team, and what is left of today's tries.
struct ShowArena {
  ArenaSystemType type = ArenaSystemType::kArena;
  // With the reports on top: somebody has just watched one.
  bool pushReportView = false;
  FIELDS(type, pushReportView)
};
inline constexpr View<ShowArena> kArenaView{"ArenaView"};

/// How a fight ended: both sides as it left them. The same card for all arenas.
struct ArenaResult {
  ArenaSystemType type = ArenaSystemType::kArena;
  ArenaFight fight;
  FIELDS(type, fight)
};
inline constexpr Popup<ArenaResult> kArenaWinResultView{"ArenaWinResultView"};
inline constexpr Popup<ArenaResult> kArenaLoseResultView{"ArenaLoseResultView"};

/// Offers more tries. It only asks: whoever opens it pays.
struct BuyArenaTimes {
  ArenaSystemType type = ArenaSystemType::kArena;
  // For one fight that follows at once.
  bool battle = false;
  // For a victory without a fight.
  bool isWipe = false;
  // With tickets before Prisms, if there are any.
  bool useTicket = true;
  FIELDS(type, battle, isWipe, useTicket)
};
struct ArenaTimesChosen {
  // 0: none after all.
  int times = 0;
  bool useTicket = false;
};
inline constexpr Popup<BuyArenaTimes, ArenaTimesChosen> kArenaBuyTimeTipView{"ArenaBuyTimeTipView"};

struct OfArena {
  ArenaSystemType type = ArenaSystemType::kArena;
  FIELDS(type)
};
/// The player's last fights, and the best of today.
inline constexpr Popup<OfArena> kArenaReportView{"ArenaReportView"};

/// The four camps of the World Stage; whoever has one plays for it.
inline constexpr Popup<> kCampChooseView{"CampChooseView"};

struct ChooseArenaImage {
  ArenaSystemType type = ArenaSystemType::kArena;
  FIELDS(type)
};
inline constexpr Popup<ChooseArenaImage> kArenaChangeImageView{"ArenaChangeImageView"};

/// A few words that rivals read.
struct EditDeclaration {
  std::string content;
  // 0: "Arena_Slogan_MaxWords"
  int maxCount = 0;
  FIELDS(content, maxCount)
};
struct DeclarationEdited {
  bool changed = false;
  std::string content;
};
inline constexpr Popup<EditDeclaration, DeclarationEdited> kArenaManifestoTipView{"ArenaManifestoTipView"};

/// What the server said is no longer so: screens and popups of the arena close.
inline constexpr Event<> EVT_ARENA_REFRESHARENABYERROR{"EVT_ARENA_REFRESHARENABYERROR"};
inline constexpr Event<> EVT_ARENA_GETDATACLOSEVIEW{"EVT_ARENA_GETDATACLOSEVIEW"};
/// A new week of the Derby has deleted reports that a list still shows.
inline constexpr Event<> EVT_CLUBARENA_BATTLE_REPORT_OUT_TIME{"EVT_CLUBARENA_BATTLE_REPORT_OUT_TIME"};
inline constexpr Event<> EVT_ARENA_CHOOSE_HEAD_SUCC{"EVT_ARENA_CHOOSE_HEAD_SUCC"};

// All arenas tell of these, too.

/// The report as the server gives it; null after a win without a fight.
struct ArenaChallenged {
  Value battleReport;
};
inline constexpr Event<ArenaChallenged> EVT_ARENA_CHALLANGE{"EVT_ARENA_CHALLANGE"};
inline constexpr Event<> EVT_ARENA_BUYCHALLANGETIME{"EVT_ARENA_BUYCHALLANGETIME"};
inline constexpr Event<> EVT_ARENA_CHANGEDECLARE{"EVT_ARENA_CHANGEDECLARE"};
inline constexpr Event<> EVT_ARENA_ONEKEY_STRONG_SUCC{"EVT_ARENA_ONEKEY_STRONG_SUCC"};

}  // namespace qel
