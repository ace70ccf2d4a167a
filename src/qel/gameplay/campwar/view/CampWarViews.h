#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// An invention on the drawing board.
struct CampWarTechPop {
  // of "GBCTechMain"; of no matter for the box.
  std::string point;
  bool isBaseTech = false;
};
inline constexpr Popup<CampWarTechPop> kCampWarTechPopView{"CampWarTechPopView"};
/// What the whole camp invents together; a page of the inventions' screen.
inline constexpr InnerView<> kCampWarTechGroupView{"campWarTechGroupView"};

/// The hall as a board, to point at a seat.
struct PickedSeat {
  // Its name; "" when nobody pointed at one.
  std::string pos;
  // 1000 x + y, as the player sees the hall.
  int Xy = -1;
};
inline constexpr Popup<None, PickedSeat> kCampMiniMapView{"CampMiniMapView"};

/// How to sit well, in pictures.
inline constexpr Popup<> kCampWarDiagramView{"CampWarDiagramView"};
/// Camps by points, people by honour.
inline constexpr Popup<> kCampWarRankView{"CampWarRankView"};

/// What the camp's title holders have written on its door, and where they write it.
inline constexpr Popup<> kCampWarNoticeView{"campWarNoticeView"};
inline constexpr Popup<> kCampWarNoticeEditView{"campWarNoticeEditView"};
/// The first look at the hall.
inline constexpr Popup<> kCampWarGuideView{"campWarGuideView"};
/// The latest fights.
inline constexpr Popup<> kCampWarReportView{"campWarReportView"};
/// "total" shows what the week and honour bring, "score" the week alone, anything else honour alone.
struct CampWarRankReward {
  std::string rewardShowType = "total";
  FIELDS(rewardShowType)
};
inline constexpr Popup<CampWarRankReward> kCampWarRankRewardView{"campWarRankRewardView"};

}  // namespace qel
