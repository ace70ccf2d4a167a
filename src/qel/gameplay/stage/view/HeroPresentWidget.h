#pragma once

#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

/// The button that opens the popup with the next hero present. It is disabled until presents are unlocked, and hidden
/// once all are claimed.
class HeroPresentWidget : public BaseWidget {
 public:
  HeroPresentWidget(Client& client, Node& view);
  /// Only maps of the main campaign show the button.
  void updateView(bool isMainStage);

 private:
  bool canShow() const;
  SystemKeeper::Unlock unlock() const;
  void onClickView();
  std::string _id;
};

}  // namespace qel
