#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

class Node;

/// Makes one group of tabs of any buttons of a screen, counted from 1. A second tap on the open one does nothing, and a
/// locked one never opens. A button shows what it is by its children "light_1" and "light_2" (open) or "dark_1" and
/// "dark_2" (closed); paper tabs know by themselves.
///
///   _days = &autoManageObject(std::make_unique<TabController>(
///       client(), std::vector{&child("btn_today"), &child("btn_week")}, [this](int tab) { return show(tab); }));
///   _days->selectTabByTag(1);
class TabController : public Actor {
 public:
  /// False keeps the tab that was open.
  using Touched = std::function<bool(int tab)>;
  struct Style {
    // Locked: their taps are told, but they never open.
    std::vector<int> invalidButtons;
    // Their taps are told again while they are open.
    std::vector<int> repeatClickButtons;
    std::string soundId = "Se_Click_Common_Tab";
  };
  TabController(Client& client, std::vector<Node*> buttons, Touched touched, Style style);
  TabController(Client& client, std::vector<Node*> buttons, Touched touched)
      : TabController(client, std::move(buttons), std::move(touched), Style()) {}

  /// 0 before the first.
  int selected() const { return _selected; }
  /// As a tap does, without its sound.
  void selectTabByTag(int tab);
  /// Shows it as the open one, 0 for none, and tells nobody.
  void setSelectButton(int tab);
  void setInvalidButtons(std::vector<int> tabs) { _style.invalidButtons = std::move(tabs); }
  void setRepeatClickButtons(std::vector<int> tabs) { _style.repeatClickButtons = std::move(tabs); }

 private:
  std::vector<Node*> _buttons;
  Touched _touched;
  Style _style;
  int _selected = 0;
};

}  // namespace qel
