#pragma once

#include <cstdint>

#include "qel/gameplay/myth/view/MythCellMediator.h"

namespace qel {

/// All fighters are defeated: the player ends the run, or revives some of them for diamonds.
class MythChooseReviveMediator : public MythCellMediator {
 public:
  using MythCellMediator::MythCellMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void refresh();
  void giveUp();
  void choose(int type, const Value& option, std::int64_t price);
  MythSystem& _system = get<MythSystem>();
};

}  // namespace qel
