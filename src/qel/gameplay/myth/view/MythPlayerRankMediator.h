#pragma once

#include <memory>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/myth/model/MythPlayerRankActivity.h"

namespace qel {

/// Whose moths are in a club's jar.
struct OpenMythPlayers {
  // Of the Moth Week.
  std::string activityId;
  std::string clubId, clubName;
  FIELDS(activityId, clubId, clubName)
};
inline constexpr Popup<OpenMythPlayers> kMythPlayerRankView{"mythPlayerRankView"};

/// Who has caught moths for a club, the best first.
class MythPlayerRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenMythPlayers& data);

 private:
  void ask(int first, int last, const PagedList::Came& came);
  void fill(Node& cell, const MythRecord& record);
  OpenMythPlayers _data;
  std::unique_ptr<MythPlayerRankActivity> _ranks;
};

}  // namespace qel
