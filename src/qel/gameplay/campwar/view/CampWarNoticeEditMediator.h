#pragma once

#include <cstdint>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// The player edits his camp's notice. If somebody else has changed it in the meantime, he reads that and may write
/// over it.
class CampWarNoticeEditMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  /// The player sees the camp's present notice, so what he writes may replace it.
  void noteRead();
  void send();
  CampWarSystem& _system = get<CampWarSystem>();
  // The createTime of the notice that is replaced; -1 when there is none.
  std::int64_t _read = -1;
};

}  // namespace qel
