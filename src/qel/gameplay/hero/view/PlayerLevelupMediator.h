#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {

/// Shows what the player's new levels bring, all in one popup. A tap anywhere closes it.
class PlayerLevelupMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const PlayerLevelup& data);
  void onRemove() override;

 private:
  void tellTutorial(bool shown);
  void showChange(const char* path, std::int64_t before, std::int64_t now);
  void showNews(int levelBefore);
};

}  // namespace qel
