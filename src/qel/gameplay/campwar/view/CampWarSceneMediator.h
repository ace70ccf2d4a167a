#pragma once

#include <string>

#include "qel/base/QelSceneMediator.h"

namespace qel {

/// The Seat War as a scene of its own. A loading screen is shown first.
class CampWarSceneMediator : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  void enterScene(const Route& first) override;
  void onEmpty() override;
  void onRemove() override;

 private:
  /// The id of a random row of "Loading".
  std::string randomLoadingView() const;
  // What comes after the loading screen; empty once it has come.
  Route _first;
  bool _hallWasSeen = false;
};

}  // namespace qel
