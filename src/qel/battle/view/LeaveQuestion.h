#pragma once

#include <functional>
#include <string>

#include "qel/base/Actor.h"
#include "qel/base/AlertView.h"

namespace qel {

/// For BattlePlay::leaving, in fights that cost something even if the player leaves: asks first, and `loss` says what
/// it costs.
inline std::function<void(std::function<void(bool)>)> askBeforeLeaving(Actor& mode, const std::string& loss) {
  return mode.bind([&mode, loss](std::function<void(bool)> answer) {
    mode.popup(kAlertView,
               {.title = mode.text("Battle_LeaveAsk"),
                .content = loss,
                .okText = mode.text("Battle_Leave"),
                .cancelText = mode.text("Battle_Continue"),
                .sureBtn = true,
                .cancelBtn = true},
               [answer](const AlertAnswer& chosen) { answer(chosen.response == AlertResponse::kOK); });
  });
}

}  // namespace qel
