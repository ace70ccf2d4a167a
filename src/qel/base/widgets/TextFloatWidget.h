#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Lines of text that rise from a place one after another and go: attributes that grew, experience gained.
class TextFloatWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;

  /// `text` as it stands, `words` of the skin: "good", "gold", "bad".
  void floatText(std::string_view text, std::string_view words = "good");
  struct Attribute {
    // Its shown name
    std::string attrType;
    // " +120"
    std::string attrNum;
  };
  void createAttrNodes(const std::vector<Attribute>& attributes);
  /// What they speak of has gone.
  void clear();

 private:
  void next();
  std::vector<std::pair<std::string, std::string>> _waiting;
  bool _running = false;
};

}  // namespace qel
