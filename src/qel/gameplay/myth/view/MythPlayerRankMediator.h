#pragma once

#include <memory>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/myth/model/MythPlayerRankActivity.h"

namespace qel {

/// The players of one club in a Moth Week.
struct OpenMythPlayers {
  // The id of the Moth Week.
  std::string activityId;
  std::string clubId, clubName;
  FIELDS(activityId, clubId, clubName)
};
inline constexpr Popup<OpenMythPlayers> kMythPlayerRankView{"mythPlayerRankView"};

/// The players of a club by their score in a Moth Week, the best first.
class MythPlayerRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenMythPlayers& data);

 private:
  void ask(int first, int last, const PagedList::PageLoaded& came);
  void fill(Node& cell, const MythRecord& record);
  OpenMythPlayers _data;
  std::unique_ptr<MythPlayerRankActivity> _ranks;
};

}  // namespace qel
