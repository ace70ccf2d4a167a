#pragma once

#include <cstdint>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// Whoever finds that somebody else wrote meanwhile reads that first, or writes over it.
class CampWarNoticeEditMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void send(std::int64_t createTime);
  CampWarSystem& _system = get<CampWarSystem>();
  // When the notice was written that this one takes the place of; -1 for an empty door.
  std::int64_t _read = -1;
};

}  // namespace qel
