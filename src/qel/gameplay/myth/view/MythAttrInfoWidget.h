#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/base/BaseWidget.h"

namespace qel {

class TabController;

/// All bonuses of the run and from perks, in tabs for the chief, for the fighter Hestrel and for the whole team.
class MythAttrInfoWidget : public BaseWidget {
 public:
  struct Data {
    // In the form of MythPlayer::getEffect().
    Value attrInfoData;
  };
  MythAttrInfoWidget(Client& client, Node& view, const Data& data);

 private:
  struct Gain {
    std::string name, share;
    // What a bonus does, shown while a finger is held on it; "" for attributes.
    std::string does;
  };
  std::vector<Gain> gainsOf(const Value& group) const;
  void showView(int tab);
  std::vector<Value> _groups;
  TabController* _tabs = nullptr;
};

}  // namespace qel
