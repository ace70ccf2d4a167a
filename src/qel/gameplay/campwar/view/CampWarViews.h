#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The tech that the popup shows, or the player's base.
struct CampWarTechPop {
  // A row of "GBCTechMain"; without meaning for the base.
  std::string point;
  bool isBaseTech = false;
};
inline constexpr Popup<CampWarTechPop> kCampWarTechPopView{"CampWarTechPopView"};
/// The techs of the whole camp, as a page of kCampWarTechPersonView.
inline constexpr InnerView<> kCampWarTechGroupView{"campWarTechGroupView"};

/// The seat that the player has picked on the small map.
struct PickedSeat {
  // The seat's name; "" when the player has picked none.
  std::string pos;
  // 1000 x + y, as the player sees the hall.
  int Xy = -1;
};
inline constexpr Popup<None, PickedSeat> kCampMiniMapView{"CampMiniMapView"};

/// A guide to the Seat War in pictures.
inline constexpr Popup<> kCampWarDiagramView{"CampWarDiagramView"};
/// Rankings: camps by points, players by honour.
inline constexpr Popup<> kCampWarRankView{"CampWarRankView"};

/// The notice that title holders write for their camp, and the popup in which they write it.
inline constexpr Popup<> kCampWarNoticeView{"campWarNoticeView"};
inline constexpr Popup<> kCampWarNoticeEditView{"campWarNoticeEditView"};
/// What a player sees of the hall before his first march.
inline constexpr Popup<> kCampWarGuideView{"campWarGuideView"};
/// The latest fights.
inline constexpr Popup<> kCampWarReportView{"campWarReportView"};
/// The kind of rewards that the popup shows: "total" for those of the week's ranking and of honour, "score" for the
/// week's ranking alone, anything else for honour alone.
struct CampWarRankReward {
  std::string rewardShowType = "total";
  FIELDS(rewardShowType)
};
inline constexpr Popup<CampWarRankReward> kCampWarRankRewardView{"campWarRankRewardView"};

}  // namespace qel
