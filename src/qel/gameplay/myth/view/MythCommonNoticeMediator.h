#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// A question with two answers. The map waits until it is gone.
class MythCommonNoticeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  ~MythCommonNoticeMediator() override { _system.checkDisplayList(); }
  void enterWithData(const MythNotice& data);
  void onTouchMaskLayer() override {}
  void onBack() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  MythSystem& _system = get<MythSystem>();
  MythNotice _data;
};

}  // namespace qel
