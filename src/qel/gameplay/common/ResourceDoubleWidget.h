#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// "× 2" beside rewards, while an activity doubles them:
///
///   bindWidget<ResourceDoubleWidget>("main.double", {.environment = point.getType()});
class ResourceDoubleWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ResourceDoubleWidget.csb";
  struct Data {
    // a ResourceDoubleActivityEvn
    std::string environment;
  };
  ResourceDoubleWidget(Client& client, Node& view, Data data);

 private:
  void refresh();
  Data _data;
};

}  // namespace qel
