#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Lines of text that rise from a place one after another and go: attributes that grew, experience gained.
class TextFloatWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;

  /// `style` is the text's style in the skin: "good", "gold" or "bad".
  void floatText(std::string_view text, std::string_view style = "good");
  struct Attribute {
    // The attribute's name, as it is shown.
    std::string attrType;
    // " +120"
    std::string attrNum;
  };
  void createAttrNodes(const std::vector<Attribute>& attributes);
  /// Removes all lines, because what they speak of is gone from the screen.
  void clear();

 private:
  void raiseNext();
  // The lines that have not risen yet, each with its style
  std::vector<std::pair<std::string, std::string>> _waiting;
  bool _running = false;
};

}  // namespace qel
