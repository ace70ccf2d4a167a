#pragma once

#include <string>

#include "qel/base/View.h"

/// The screens that only clubs open themselves.
namespace qel {

/// The street with clubs to join, as a page of the clubhouse.
struct ShowClubList {
  std::string clubId;  // stands first
  template <class F>
  void fields(F& f) {
    f("clubId", clubId);
  }
};
inline constexpr View<ShowClubList> kClubListView{"ClubListView"};
inline constexpr View<> kClubFoundView{"ClubFoundView"};

inline constexpr View<> kClubMembersView{"ClubMembersView"};
inline constexpr View<> kClubAuditView{"ClubAuditView"};
inline constexpr View<> kClubInvitationView{"ClubInvitationView"};
inline constexpr View<> kClubLogView{"ClubLogView"};
inline constexpr View<> kClubNameView{"ClubNameView"};

/// The largest terms that the door may have, and how it stands now.
struct ClubAuditLimit {
  int level = 1;
  double combat = 0;
  int auditType = 1;
  template <class F>
  void fields(F& f) {
    f("level", level), f("combat", combat), f("auditType", auditType);
  }
};
inline constexpr View<ClubAuditLimit> kClubAuditLimitTipView{"ClubAuditLimitTipView"};

inline constexpr View<> kClubAnnouncementView{"ClubAnnouncementView"};
inline constexpr View<> kClubModifiAnnouncementView{"ClubModifiAnnouncementView"};
struct ClubMail {
  std::string type = "club";  // or "campwar"
  template <class F>
  void fields(F& f) {
    f("type", type);
  }
};
inline constexpr View<ClubMail> kClubMailTipView{"ClubMailTipView"};

/// Answers with the place in "Club_Icon", from 1; 0 when none was chosen.
struct ChosenClubIcon {
  int index = 0;
};
inline constexpr View<None, ChosenClubIcon> kClubIconSelectTipView{"ClubIconSelectTipView"};

inline constexpr View<> kClubTechView{"ClubTechView"};
struct ShowDonation {
  std::string techId, pointId;
  template <class F>
  void fields(F& f) {
    f("techId", techId), f("pointId", pointId);
  }
};
inline constexpr View<ShowDonation> kClubDonationView{"ClubDonationView"};

inline constexpr View<> kClubTolvekMainView{"ClubTolvekMainView"};
inline constexpr View<> kClubTolvekRecordView{"ClubTolvekRecordView"};
inline constexpr View<> kClubTolvekRuleView{"ClubTolvekRuleView"};
inline constexpr View<> kClubTolvekRankView{"ClubTolvekRankView"};

}  // namespace qel
