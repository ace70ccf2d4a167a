#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// The result of a run. With bKeep it first asks whether the run shall end.
class MythWinGameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythResult& data);
  void onTouchMaskLayer() override;
  void onBack() override { _mayLeave ? backToMaps() : close(); }

 private:
  // How many floors a MythPoint has.
  static constexpr int kFloorsOfPoint = 5;
  /// `passed` is how many of the point's floors the picture shows as passed.
  void showResult(const MythResult& result, int passed = kFloorsOfPoint);
  void backToMaps();
  MythSystem& _system = get<MythSystem>();
  bool _mayLeave = false;
};

}  // namespace qel
