#pragma once

#include <map>
#include <string>
#include <utility>

#include "qel/gameplay/activity/api.h"

namespace qel {

/// Which view shows an activity, by the "UI" of its row. Each kind adds its own; the others are shown in words.
class ActivityPages : public Actor {
 public:
  using Actor::Actor;
  void add(std::string ui, const View<OpenActivity>& view) { _views.insert_or_assign(std::move(ui), view); }
  const View<OpenActivity>& viewOf(const BaseActivity& activity) const {
    const auto found = _views.find(activity.getUI());
    return found == _views.end() ? kGameBoardActivityView : found->second;
  }

 private:
  std::map<std::string, View<OpenActivity>, std::less<>> _views;
};

}  // namespace qel
