#pragma once

#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// The colour of a ResourceDoubleWidget: yellow beside rewards that can still be won, red beside rewards that were won.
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
    /// The key of a text that replaces the usual one; ${factor} in the text is the rate.
    std::string textId = {};
    /// Whether the widget stays as it is when the activity ends.
    bool notAutoRefresh = false;
  };
  ResourceDoubleWidget(Client& client, Node& view, Data data);
  void refresh();

 private:
  Data _data;
};

}  // namespace qel
