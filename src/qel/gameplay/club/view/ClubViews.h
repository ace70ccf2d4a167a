#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "protocol/club.h"
#include "qel/base/View.h"

/// The views that only the club's own code opens.
namespace qel {

/// The clubs that the player can join, as a page of ClubView.
struct ShowClubList {
  // The id of the club that is listed first; "" for none.
  std::string clubId;
  FIELDS(clubId)
};
inline constexpr InnerView<ShowClubList> kClubListView{"ClubListView"};
inline constexpr Popup<> kClubFoundView{"ClubFoundView"};

inline constexpr View<> kClubMembersView{"ClubMembersView"};
inline constexpr InnerView<> kClubAuditView{"ClubAuditView"};
inline constexpr InnerView<> kClubInvitationView{"ClubInvitationView"};
inline constexpr Popup<> kClubLogView{"ClubLogView"};
inline constexpr Popup<> kClubNameView{"ClubNameView"};

/// The highest conditions that the leader may set, and the club's present ClubAuditType.
struct ClubAuditLimit {
  int level = 1;
  double combat = 0;
  int auditType = 1;
  FIELDS(level, combat, auditType)
};
inline constexpr Popup<ClubAuditLimit> kClubAuditLimitTipView{"ClubAuditLimitTipView"};

inline constexpr Popup<> kClubAnnouncementView{"ClubAnnouncementView"};
inline constexpr Popup<> kClubModifiAnnouncementView{"ClubModifiAnnouncementView"};
inline constexpr Popup<> kClubWelcomeView{"ClubWelcomeView"};

/// Answers with the place in "Club_Icon", from 1; 0 when none was chosen.
struct ChosenClubIcon {
  int index = 0;
};
inline constexpr Popup<None, ChosenClubIcon> kClubIconSelectTipView{"ClubIconSelectTipView"};

inline constexpr View<> kClubTechView{"ClubTechView"};
/// The technology point to which the popup lets the player donate.
struct ShowDonation {
  std::string techId, pointId;
  FIELDS(techId, pointId)
};
inline constexpr Popup<ShowDonation> kClubDonationView{"ClubDonationView"};

struct ShowClubBoss {
  // After a fight, the id of the boss that was fought: his details open if the player has fights left. Otherwise "".
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr View<ShowClubBoss> kClubBossView{"ClubBossView"};
struct ClubBossPointDetail {
  // The players who have dealt damage to the boss, as the server last sent them.
  protocol::club::BossDamageRanking hitters;
  std::string pointId;
  FIELDS(hitters, pointId)
};
inline constexpr Popup<ClubBossPointDetail> kClubBossPointDetailView{"ClubBossPointDetailView"};
/// The result of a fight by hand, or of all fights that the team fought by itself.
struct ClubBossResult {
  protocol::club::ClubBossFight fight;
  std::string pointId;
  // Runs when the popup is closed.
  std::function<void()> closed;
};
inline constexpr Popup<ClubBossResult> kClubBossBattleWinView{"ClubBossBattleWinView"};
inline constexpr Popup<ClubBossResult> kClubBossOneKeyFightResultView{"ClubBossOneKeyFightResultView"};
struct ClubBossRank {
  std::string pointId;
  // Ranks clubs by when they defeated the boss; else players by damage.
  bool clubs = false;
  FIELDS(pointId, clubs)
};
inline constexpr Popup<ClubBossRank> kClubBossRankView{"ClubBossRankView"};
inline constexpr Popup<> kClubBossGetRewardView{"ClubBossGetRewardView"};

struct ShowClubArena {
  // Opens the list of reports, too.
  bool pushReportView = false;
  FIELDS(pushReportView)
};
inline constexpr View<ShowClubArena> kClubArenaView{"ClubArenaView"};
inline constexpr Popup<> kClubArenaRuleView{"ClubArenaRuleView"};
inline constexpr Popup<> kClubArenaSelfRuleView{"ClubArenaSelfRuleView"};
/// A theme of the club arena, whose rivals or team the popup shows.
struct OfClubArenaTheme {
  std::string themeId;
  FIELDS(themeId)
};
inline constexpr Popup<OfClubArenaTheme> kClubArenaRivalsView{"ClubArenaRivalsView"};
inline constexpr Popup<OfClubArenaTheme> kClubArenaTeamView{"ClubArenaTeamView"};

inline constexpr View<> kClubPracticeView{"ClubPracticeView"};
/// Asks the player whether he buys one more training spot.
struct ClubOpenSlot {
  // In diamonds
  std::int64_t costAmount = 0;
  std::function<void()> sureCallBack;
};
inline constexpr Popup<ClubOpenSlot> kClubPracticeSureOpenSlotView{"ClubPracticeSureOpenSlotView"};

inline constexpr View<> kClubTolvekMainView{"ClubTolvekMainView"};
inline constexpr Popup<> kClubTolvekRecordView{"ClubTolvekRecordView"};
inline constexpr Popup<> kClubTolvekRuleView{"ClubTolvekRuleView"};
inline constexpr Popup<> kClubTolvekRankView{"ClubTolvekRankView"};

}  // namespace qel
