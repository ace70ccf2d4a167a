#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {

/// The player has reached new levels: what they bring, all in one go. A tap anywhere ends it.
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
