#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Yellow for rewards that can still be won, red for those that were.
enum class ResourceDoubleIconType { kYellow = 1, kRed = 2 };

/// "× 2" beside rewards, while an activity doubles them:
///
///   bindWidget<ResourceDoubleWidget>("main.double", {.environment = point.getType()});
class ResourceDoubleWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ResourceDoubleWidget.csb";
  struct Data {
    // a ResourceDoubleActivityEvn
    std::string environment;
    ResourceDoubleIconType iconType = ResourceDoubleIconType::kYellow;
    /// In place of the usual text; its ${factor} is the rate.
    std::string textId = {};
    /// It stays as it is when the activity ends.
    bool notAutoRefresh = false;
  };
  ResourceDoubleWidget(Client& client, Node& view, Data data);
  void refresh();

 private:
  Data _data;
};

}  // namespace qel
