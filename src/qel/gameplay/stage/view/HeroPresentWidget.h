#pragma once

#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

/// The way to the hero who waits further up the road, asleep until presents are open. It goes when all have come.
class HeroPresentWidget : public BaseWidget {
 public:
  HeroPresentWidget(Client& client, Node& view);
  /// They wait on the maps of the play alone.
  void updateView(bool isMainStage);

 private:
  bool canShow() const;
  SystemKeeper::Unlock unlock() const;
  void onClickView();
  std::string _id;
};

}  // namespace qel
