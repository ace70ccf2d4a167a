#pragma once

#include "config/Strings.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

/// Labels a sweep button: "Sweep 10", and the stamina that it costs.
inline void showSweep(Client& client, Node& button, const BaseStagePoint& point, int times) {
  button.child<Label>("what").setText(client.world().strings().get("Stage_Wipe", Value::map({{"num", times}})));
  CostWidget::show(client, button.child("cost"),
                   {.id = std::string(CurrencyIdKind::kPower), .amount = std::int64_t{times} * point.getCostEnergy()});
}

}  // namespace qel
