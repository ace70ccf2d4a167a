#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

/// A list of rules, one below the other; it scrolls when there are many.
class RecruitRuleWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/RecruitRuleWidget.csb";
  // Text keys
  using Data = std::vector<std::string>;
  RecruitRuleWidget(Client& client, Node& view, const Data& rules);

  void setupView(const Data& rules);
};

}  // namespace qel
