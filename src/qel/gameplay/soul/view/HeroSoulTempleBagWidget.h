#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"

namespace qel {

/// The souls that the soul temple makes: first those that can be made now, then the others, then those already owned.
class HeroSoulTempleBagWidget : public BaseWidget {
 public:
  struct Data {
    // Runs after the player has chosen another soul.
    std::function<void()> selected;
  };
  HeroSoulTempleBagWidget(Client& client, Node& view, Data data);

  const std::string& getSelectSoulId() const { return _chosen; }
  void refreshView();

 private:
  std::string _chosen;
  std::vector<std::string> _souls;
  std::function<void()> _selected;
};

}  // namespace qel
