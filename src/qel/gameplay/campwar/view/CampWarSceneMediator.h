#pragma once

#include <string>

#include "qel/base/QelSceneMediator.h"

namespace qel {

/// The hall as a scene of its own, for links that lead here from anywhere. Whoever comes reads something while the
/// curtain is closed; whoever leaves the hall itself goes home.
class CampWarSceneMediator : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  void enterScene(const Route& first) override;
  void onEmpty() override;

 private:
  /// A row of "Loading", by lot.
  std::string randomLoadingView() const;
  bool _hallWasSeen = false;
};

}  // namespace qel
