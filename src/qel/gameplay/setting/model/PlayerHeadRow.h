#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "PlayerHead": a portrait that stands for a player. PlayerLooks knows who may use it.
struct PlayerHeadRow {
  static const RowKind kTable;
  std::string id, name, desc, conditionDesc;
  int type = 0, isHiddenHead = 0, order = 0;
  Value unlockCondition;
  // The hero in the portrait, such as "H016", and his figure, such as "Model_H016".
  std::string heroBelong, model;
  std::string path, middleIconPath;

  template <class F>
  void fields(F& f) {
    f("Id", id), f("Name", name), f("Desc", desc), f("ConditionDesc", conditionDesc);
    f("Type", type), f("IsHiddenHead", isHiddenHead), f("Order", order), f("UnlockCondition", unlockCondition);
    f("HeroBelong", heroBelong), f("model", model), f("Path", path), f("MiddleIconPath", middleIconPath);
  }
};

}  // namespace qel
