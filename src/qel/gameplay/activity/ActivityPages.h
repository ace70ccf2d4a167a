#pragma once

#include <map>
#include <string>
#include <utility>

#include "qel/gameplay/activity/api.h"

namespace qel {

/// Which view shows an activity, by the "UI" of its row. Each kind of activity adds its view; activities of all other
/// kinds are described by kGameBoardActivityView.
class ActivityPages : public Actor {
 public:
  using Actor::Actor;
  template <ViewKind kKind>
  void add(std::string ui, const ViewKey<kKind, OpenActivity, None>& view) {
    _views.insert_or_assign(std::move(ui), view.name);
  }
  Route routeTo(const BaseActivity& activity) const {
    const auto found = _views.find(activity.getUI());
    return {.view = found == _views.end() ? kGameBoardActivityView.name : found->second,
            .payload = Payload::of(OpenActivity{activity.getId()})};
  }

 private:
  std::map<std::string, std::string, std::less<>> _views;
};

}  // namespace qel
