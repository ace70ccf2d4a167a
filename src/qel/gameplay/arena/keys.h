#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/arena/model/ArenaKind.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The screens and events of the arenas.
namespace qel {

/// From where a battle was opened, which decides where it leads afterwards.
enum class ArenaBattleFrom { kArenaChallenge = 1, kArenaReport = 2, kBattleGuess = 3 };

/// All contests, a door each. Features add theirs to ContestDoors.
inline constexpr View<> kArenaEntranceView{"ArenaEntranceView"};

/// The main screen of the Arena and the Camp Arena: the rivals, the player's team, and the tries left today.
struct ShowArena {
  ArenaSystemType type = ArenaSystemType::kArena;
  // Opens the reports above the arena, because the player has just watched one.
  bool pushReportView = false;
  FIELDS(type, pushReportView)
};
inline constexpr View<ShowArena> kArenaView{"ArenaView"};

/// The result of a fight with both sides, in the same popup for all arenas.
struct ArenaResult {
  ArenaSystemType type = ArenaSystemType::kArena;
  ArenaFight fight;
  FIELDS(type, fight)
};
inline constexpr Popup<ArenaResult> kArenaWinResultView{"ArenaWinResultView"};
inline constexpr Popup<ArenaResult> kArenaLoseResultView{"ArenaLoseResultView"};

/// Offers more tries. The popup only returns the player's choice; its caller buys them.
struct BuyArenaTimes {
  ArenaSystemType type = ArenaSystemType::kArena;
  // Offers a single try, for a fight that follows at once.
  bool battle = false;
  // The try is for a victory without a fight.
  bool isWipe = false;
  // Tickets pay before diamonds, if the player has any.
  bool useTicket = true;
  FIELDS(type, battle, isWipe, useTicket)
};
struct ArenaTimesChosen {
  // How many tries the player buys; 0 for none.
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

/// The choice between the four camps.
inline constexpr Popup<> kCampChooseView{"CampChooseView"};

struct ChooseArenaImage {
  ArenaSystemType type = ArenaSystemType::kArena;
  FIELDS(type)
};
inline constexpr Popup<ChooseArenaImage> kArenaChangeImageView{"ArenaChangeImageView"};

/// The popup in which the player writes his motto, which rivals read.
struct EditDeclaration {
  std::string content;
  // The most characters; 0 for the constant "Arena_Slogan_MaxWords".
  int maxCount = 0;
  FIELDS(content, maxCount)
};
struct DeclarationEdited {
  bool changed = false;
  std::string content;
};
inline constexpr Popup<EditDeclaration, DeclarationEdited> kArenaManifestoTipView{"ArenaManifestoTipView"};

/// The server has refused a request because the arena has changed meanwhile. Popups and screens above the arena close.
inline constexpr Event<> EVT_ARENA_REFRESHARENABYERROR{"EVT_ARENA_REFRESHARENABYERROR"};
/// The arena's season has ended, or the next one has begun. Popups and screens above the arena close.
inline constexpr Event<> EVT_ARENA_GETDATACLOSEVIEW{"EVT_ARENA_GETDATACLOSEVIEW"};
/// A new week of the club arena has deleted reports that a list still shows.
inline constexpr Event<> EVT_CLUBARENA_BATTLE_REPORT_OUT_TIME{"EVT_CLUBARENA_BATTLE_REPORT_OUT_TIME"};
inline constexpr Event<> EVT_ARENA_CHOOSE_HEAD_SUCC{"EVT_ARENA_CHOOSE_HEAD_SUCC"};

// --- events that all arenas send

/// The player has fought a rival, or won without a fight. `battleReport` has the fields of an ArenaReport.
struct ArenaChallenged {
  Value battleReport;
};
inline constexpr Event<ArenaChallenged> EVT_ARENA_CHALLANGE{"EVT_ARENA_CHALLANGE"};
inline constexpr Event<> EVT_ARENA_BUYCHALLANGETIME{"EVT_ARENA_BUYCHALLANGETIME"};
inline constexpr Event<> EVT_ARENA_CHANGEDECLARE{"EVT_ARENA_CHANGEDECLARE"};
inline constexpr Event<> EVT_ARENA_ONEKEY_STRONG_SUCC{"EVT_ARENA_ONEKEY_STRONG_SUCC"};

}  // namespace qel
