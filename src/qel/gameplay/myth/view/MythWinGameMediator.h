#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// How a run has ended: in a quilt, or by post. With bKeep it only asks whether it shall end.
class MythWinGameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythResult& data);
  void onTouchMaskLayer() override;
  void onBack() override { _shown ? goHome() : close(); }

 private:
  // Floors
  static constexpr int kStretch = 5;
  /// `sewn` of its patches lie on the quilt.
  void showResult(const MythResult& result, int sewn = kStretch);
  void goHome();
  MythSystem& _system = get<MythSystem>();
  bool _shown = false;
};

}  // namespace qel
