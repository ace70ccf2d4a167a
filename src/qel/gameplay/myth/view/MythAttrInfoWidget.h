#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/base/BaseWidget.h"

namespace qel {

class TabController;

/// What pins and perks add to the company, by whom they help: everybody, the lead, or whoever the map names.
class MythAttrInfoWidget : public BaseWidget {
 public:
  struct Data {
    // as MythPlayer has its effects.
    Value attrInfoData;
  };
  MythAttrInfoWidget(Client& client, Node& view, const Data& data);

 private:
  struct Gain {
    std::string name, share;
    // Shown while a finger rests on it.
    std::string does;
  };
  std::vector<Gain> gainsOf(const Value& group) const;
  void showView(int tab);
  std::vector<Value> _groups;
  TabController* _tabs = nullptr;
};

}  // namespace qel
