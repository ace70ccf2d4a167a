#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/base/BaseWidget.h"

namespace qel {

class TabController;

/// The bonuses from pins and perks, in tabs for the chief, for Hestrel and for the whole team.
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
    // What a pin does, shown while a finger is held on it.
    std::string does;
  };
  std::vector<Gain> gainsOf(const Value& group) const;
  void showView(int tab);
  std::vector<Value> _groups;
  TabController* _tabs = nullptr;
};

}  // namespace qel
