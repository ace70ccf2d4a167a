#pragma once

#include "engine/Device.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameupdate/GameUpdater.h"

namespace qel {

/// Asks whether to fetch newer files, and shows how far that is. Most players never see this screen: the curtains stay
/// closed while the answer is quick, and without an update the login screen follows.
class GameUpdateMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  std::unique_ptr<Task> buildUIAssetsPreloadTask() override;
  void onBack() override { Device::leaveFullScreen(); }

 private:
  void refresh(const UpdateRecord& record);

  GameUpdater& _updater = get<GameUpdater>();
};

}  // namespace qel
